using Engine;

/// <summary>
/// All presses that are down, by keys as well as by a finger or the mouse. The newest counts, and when it ends, the one
/// before counts again. The hero charges his skill by it once it is long enough. What comes of it in the end,
/// <see cref="PressEnds"/> say, and <see cref="Wishes"/> do it.
/// </summary>
sealed class HeldPresses(PlayerController steering)
{
    readonly List<Press> _down = [];

    /// <summary>
    /// All that are down, the newest last. Also those that a lesson forbids, or that began while he was locked.
    /// </summary>
    public IReadOnlyList<Press> Down => _down;

    /// <summary>The one that counts; null for none.</summary>
    public Press? Now { get; private set; }

    /// <summary>The press has lasted for so long that the hero charges by it, as soon as he can.</summary>
    public bool IsHolding => Now is { } press && PressEnds.IsLongEnoughToCharge(press) && steering.PressEnds.MayHold;

    Player Hero => steering.Hero;

    SkillCharge Skill => steering.Skill;

    /// <summary>Whether he charges, and that press counts and is long enough for it.</summary>
    public bool IsChargingBy(Press press) => press == Now && IsHolding && Skill.IsHeld;

    public void Begin(Press press)
    {
        _down.Add(press);
        if (!steering.Wishes.TryFollow(press))
            return;
        Now?.GiveWay();
        Now = press;
        Hero.Gather(press.HeldWay);
        HapticManager.Play(HapticType.HitLight);
    }

    /// <summary>
    /// Call it in each step: the hero charges by a press that is long enough. What was decided before comes first, and
    /// so does a way on which a newer click has sent him.
    /// </summary>
    public void Charge()
    {
        if (!Skill.IsHeld && IsHolding && Now is { } press && IsFreeFor(press))
            BeginCharge(press);
        if (Skill.IsHeld)
            Skill.GoOn();
    }

    /// <summary>
    /// Turns the press, and the hero who charges by it. The charge goes on. Not where a lesson forbids that way. Only
    /// the mouse does so. A newer key never turns a charge, however long it is held: it may be the next step, pressed
    /// too early, and the skill would miss.
    /// </summary>
    public void Turn(Press press, Direction to)
    {
        if (!IsChargingBy(press) || to == Direction.Common || !steering.Allowed.Permits(to))
            return;
        press.TurnTo(to);
        Hero.Direction = to;
    }

    public void End(Press press)
    {
        // Asked first, since it depends on which press counts.
        PressEnd end = steering.PressEnds.Of(press);
        if (!TryLift(press))
            return;
        steering.Told?.Invoke($"{press.HeldWay}: {end}{(press.Spent is { } why ? $", spent by {why}" : "")}");
        steering.Wishes.End(press, end);
        EndCharge();
    }

    /// <summary>
    /// Nothing comes of the press: it was lost, or meant for something else. What was decided before goes on.
    /// </summary>
    public void Abort(Press press)
    {
        if (!TryLift(press))
            return;
        steering.Told?.Invoke($"{press.HeldWay}: lost");
        EndCharge();
    }

    /// <summary>The newest press that is still down counts again, of those that a lesson allows.</summary>
    public void Resume()
    {
        Now = _down.FindLast(press => steering.Allowed.Permits(press.HeldWay));
        Now?.Resume();
    }

    /// <summary>
    /// None that is down now counts any more, until a newer one has come and gone, or play goes on after a stop.
    /// </summary>
    public void Forget()
    {
        foreach (Press press in _down)
            press.Spend(SpentBy.Interruption);
        Now = null;
    }

    /// <summary>
    /// None that is down now is a step any more, which would lead on from where the hero stood. A click says itself
    /// where it leads, and he can still charge by each.
    /// </summary>
    public void ForgetSteps()
    {
        foreach (Press press in _down)
            if (!press.IsClick && steering.PressEnds.IsTap(press))
                press.Spend(SpentBy.Throw);
    }

    /// <summary>Call it when the hero goes: none that is down now counts for him any more, or ends anything.</summary>
    public void Leave() => _down.Clear();

    bool IsFreeFor(Press press) =>
        steering.Intents.Newest is null && !steering.Errands.AreNewerThan(press) && Hero.IsActionEnable();

    void BeginCharge(Press press)
    {
        // Shows what forbids the skill, if anything does.
        if (KarmaManager.Instance.TryRefuseActiveSkill(Hero) || !steering.Wishes.TryFollow(press))
            return;
        if (press.HeldWay != Direction.Common)
            Hero.Direction = press.HeldWay;
        Skill.Begin();
    }

    /// <summary>He charges for no longer than a press counts, also if a lesson forbids what comes of it.</summary>
    void EndCharge()
    {
        if (Now is null && Skill.IsHeld)
            steering.Wishes.DropCharge();
    }

    /// <summary>False if the press had ended already.</summary>
    bool TryLift(Press press)
    {
        if (!_down.Remove(press))
            return false;
        if (press == Now)
            Resume();
        return true;
    }
}
