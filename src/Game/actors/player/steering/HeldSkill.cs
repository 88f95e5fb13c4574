using Engine;

/// <summary>
/// What a press that is held does with the skill: the hero charges it, and uses it when the press ends.
/// </summary>
sealed class HeldSkill(PlayerController steering)
{
    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>
    /// Call it in each step: a press that is held long enough charges the skill. What was decided before comes first.
    /// </summary>
    public void Charge()
    {
        if (
            !Skill.IsHeld
            && steering.HeldPress is { IsHolding: true, Now: { } press }
            && steering.Intents.Due is null
            && Hero.IsActionEnable()
            && !KarmaManager.Instance.TryRefuseActiveSkill(Hero)
        )
        {
            if (press.Way != Direction.Common)
                Hero.Direction = press.Way;
            if (Skill.Begin())
            {
                steering.Intents.TakeBack();
                steering.Errands.End();
            }
        }
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    /// <summary>Call it when a press ends that was held to charge.</summary>
    public void LetGo(Press press)
    {
        if (Hero.IsHoldChannelActive)
        {
            // Some heroes strike for as long as the press lasts. Its end is no decision.
            Game.Own<HeroBlows>().Strike();
            Hero.CancelCasting();
            steering.Intents.TakeBack();
        }
        else if (Skill.CanBeReleased)
        {
            // The hero has charged in place of that step, which would now keep him from using the skill.
            steering.Intents.Forget();
            if (!steering.Intents.TryDecide(new(PlayerController.ActionType.HoldAndRelease, press.Way, press.Glance)))
                BreakOff();
        }
        else if (!press.IsSpent || Skill.IsHeld)
        {
            steering.Intents.TakeBack();
            Hero.FizzleOut();
            // The player may have meant a step.
            Game.Own<Sight>().ExpectStep();
            BreakOff();
        }
        Skill.LetGo();
    }

    /// <summary>Lets the hero stop charging, and use no skill.</summary>
    public void BreakOff()
    {
        Hero.CancelCasting();
        Skill.BreakOff();
    }
}
