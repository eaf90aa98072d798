/*
 * Counts live up as members are attached and down as member_gone reports them shot, while update
 * ends the group by its member list, since live stays above zero when a member leaves unshot.
 */
#include "guest/stage_runtime/formation_group.h"

GUEST_FUNCTION(8006F970, FormationGroup::construct)
void FormationGroup::construct() {
    FrameworkObject::construct();
    vtable = kTable;
    live = 0;
    members = make_parallel_list(0);
    children.append(members);
}

GUEST_FUNCTION(8006FB20, FrameworkObject::destroy)

GUEST_FUNCTION(8006FAC0, FormationGroup::attach)
void FormationGroup::attach(TaskNode* member) {
    members->append(member);
    ++live;
}

GUEST_FUNCTION(8006FB00, FormationGroup::member_gone)
s32 FormationGroup::member_gone() { return --live == 0; }

GUEST_FUNCTION(8006FA30, FormationGroup::update)
void FormationGroup::update() {
    if (members->empty()) finish();
}
