/// <summary>The skill, with all that the hero has charged.</summary>
sealed record BufferedSkill(Direction Dir, Glance Glance) : BufferedIntent(Dir, Glance)
{
    public override PlayerController.ActionType Type => PlayerController.ActionType.HoldAndRelease;

    public override Grid? LeadsTo(Grid from) => null;

    public override bool UsesCharge => true;

    public override bool IsTooEarly(Player hero) => false;

    public override IntentResult TryDo(PlayerController steering)
    {
        if (steering.Hero.CurrentState == CharacterState.Casting)
            steering.Skill.Release();
        // Something has stopped him in the moment since he let go.
        else
            steering.Skill.BreakOff();
        return IntentResult.Ends;
    }
}
