public sealed class BackstepThenAttackAction : BackstepAttackAction
{
    protected override bool StrikesFromWhereItStood => false;
}
