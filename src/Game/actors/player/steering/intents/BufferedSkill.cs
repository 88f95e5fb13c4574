/// <summary>The skill, with all that the hero has charged.</summary>
sealed record BufferedSkill(Direction Dir, Glance Glance) : BufferedIntent(Dir, Glance)
{
    public override PlayerController.ActionType Type => PlayerController.ActionType.HoldAndRelease;

    public override Grid? StepFrom(Grid cell) => null;

    public override bool IsTooEarly(Player hero) => false;

    public override IntentResult TryDo(PlayerController steering)
    {
        if (!steering.Hero.IsActionEnable() && steering.Hero.CurrentState != CharacterState.Casting)
            return IntentResult.Waits;
        steering.Skill.Release();
        return IntentResult.Ends;
    }
}
