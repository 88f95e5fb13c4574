public sealed class AttackThenBackstepAction : BackstepAttackAction
{
    protected override bool StrikesFromWhereItStood => true;
}
