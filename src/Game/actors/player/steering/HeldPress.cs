using Engine;

/// <summary>
/// The press that counts now, by a key as well as by a finger or the mouse. The hero charges his skill by it once it is
/// long enough. What comes of it in the end, <see cref="PressEnds"/> say, and <see cref="Wishes"/> do it.
/// </summary>
sealed class HeldPress(PlayerController steering)
{
    /// <summary>
    /// Two presses that begin at nearly the same time are a slip of the finger: only the later one counts. In real
    /// time, since fingers are as quick when play is slow.
    /// </summary>
    const float SlipSeconds = 0.05f;

    /// <summary>Null for none.</summary>
    public Press? Now { get; private set; }

    /// <summary>The press has lasted for so long that the hero charges by it, as soon as he can.</summary>
    public bool IsHolding => Now is { IsLongEnoughToCharge: true } && steering.PressEnds.MayHold;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Where a lesson forbids that way, what was held before goes on.</summary>
    public void Begin(Press press)
    {
        if (!steering.Listens)
        {
            press.Spend();
            steering.FlushInputsAndActions();
            return;
        }
        steering.Wishes.Hold();
        if (!steering.Allowed.Permits(press.HeldWay))
        {
            // A click may still lead the hero on another way than the one in which he would charge.
            if (press.Click is null)
                press.Spend();
            return;
        }
        if (Now is { } before && !steering.Clock.IsRealOver(before.Glance.PressedAt + SlipSeconds))
            before.Spend();
        Now = press;
        Hero.Gather(press.HeldWay);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>
    /// Call it in each step: the hero charges by a press that is long enough. What was decided before comes first.
    /// </summary>
    public void Charge()
    {
        if (
            !Skill.IsHeld
            && IsHolding
            && Now is { } press
            && steering.Intents.AreNone
            && Hero.IsActionEnable()
            && !KarmaManager.Instance.TryRefuseActiveSkill(Hero)
        )
        {
            steering.Wishes.Hold();
            if (press.HeldWay != Direction.Common)
                Hero.Direction = press.HeldWay;
            Skill.Begin();
        }
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    /// <summary>
    /// Turns the press, and the hero who charges by it. The charge goes on. Not where a lesson forbids that way.
    /// </summary>
    public void Turn(Press press, Direction to)
    {
        if (
            press != Now
            || !IsHolding
            || to == Direction.Common
            || to == press.HeldWay
            || !steering.Allowed.Permits(to)
        )
            return;
        press.TurnTo(to);
        if (Skill.IsHeld)
            Hero.Direction = to;
    }

    public void End(Press press)
    {
        if (!steering.Listens)
        {
            steering.FlushInputsAndActions();
            return;
        }
        // Asked first, since it depends on which press counts.
        PressEnd end = steering.PressEnds.Of(press);
        if (press == Now)
            Now = null;
        steering.Wishes.LetGo(press, end);
    }

    /// <summary>
    /// Nothing comes of the press: it was lost, or meant for something else. What the hero does goes on.
    /// </summary>
    public void Abort(Press press)
    {
        if (press != Now)
            return;
        Forget();
        steering.Wishes.TakeBack();
    }

    public void Forget()
    {
        if (Now is { } press)
            press.Spend();
        Now = null;
    }
}
