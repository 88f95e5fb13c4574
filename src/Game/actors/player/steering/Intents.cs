using Engine;

/// <summary>
/// What the player has decided while the hero was still busy. The newest decision counts, but for two things that would
/// keep him in the red: there a blow never takes the place of a step that leads out, and where only several steps lead
/// out, all of them count.
/// </summary>
sealed class Intents(PlayerController steering)
{
    /// <summary>The next one first. Only steps out of the red are more than one.</summary>
    readonly List<BufferedIntent> _waiting = [];

    public BufferedIntent? Next => _waiting is [var next, ..] ? next : null;

    public BufferedIntent? Last => _waiting is [.., var last] ? last : null;

    /// <summary>
    /// The cell to which the taps that wait lead, or the hero's own if none does; null if he can't get there. Somebody
    /// may stand on it, who will be struck.
    /// </summary>
    public Grid? Goal
    {
        get
        {
            Grid? goal = Hero.ThisGrid;
            for (int i = 0; i < _waiting.Count && goal is not null; i++)
                goal = _waiting[i].IsTap && (i == 0 || goal.IsFree) ? Character.Ahead(goal, _waiting[i].Dir) : null;
            return goal;
        }
    }

    Player Hero => steering.Hero;

    public void Decide(BufferedIntent intent)
    {
        Grid? end = EndOfFlight(intent);
        if (end is not null && Flight.FreeAhead(end, intent.Dir) is not null)
            _waiting.Add(intent);
        else if (end is not null && WayPastFoe(end, intent.Dir) is { } along)
            _waiting.AddRange([intent with { Dir = along }, intent]);
        else if (!steering.Flight.IsDue || LeadsOut(intent))
        {
            Clear();
            _waiting.Add(intent);
        }
    }

    public void Clear() => _waiting.Clear();

    /// <summary>Lets the hero do what comes next, if he can by now.</summary>
    public void CarryOut()
    {
        if (Next is not { } intent || steering.Flight.IsPressedInsteadOf(intent))
            return;
        if (!steering.Allowed.Permits(intent.Type))
        {
            Clear();
            Hero.HideChargeBar(true);
            return;
        }
        if (
            !Hero.IsActionEnable()
            && Hero.CurrentState != CharacterState.Casting
            && !(intent.IsTap && Hero.CanInterruptAttackWithMove())
        )
            return;
        // Taken away first, since what it starts may already bring the next decision.
        _waiting.RemoveAt(0);
        bool isOnWay = _waiting.Count > 0;
        if (!intent.IsTap)
            steering.Skill.Release();
        else if (!steering.Taps.TryDo(intent))
            _waiting.Insert(0, intent);
        else if (isOnWay && Hero.CurrentState != CharacterState.Moving)
            Clear();
    }

    bool LeadsOut(BufferedIntent intent) =>
        intent.IsTap && Hero.ThisGrid is { } cell && Flight.LeadsOut(cell, intent.Dir);

    /// <summary>
    /// The red cell to which the steps that wait lead, if that tap goes on from there: alone it would lead the hero
    /// nowhere. Null if it stands for itself.
    /// </summary>
    Grid? EndOfFlight(BufferedIntent tap) =>
        tap is { IsTap: true, IsChosen: false }
        && !LeadsOut(tap)
        && Hero.ThisGrid is { } cell
        && Flight.MayBeMeant(cell, (Next ?? tap).PressedAt)
        && Goal is { } end
        && (end == cell || end.IsFree)
        && Red.LiesOn(end)
            ? end
            : null;

    /// <summary>
    /// The way of one more step that gets the hero past a large foe who stands in his way; null for none. Such foes
    /// cover more cells than it seems: whoever steps along one, and then against him, only wants to leave the red.
    /// </summary>
    Direction? WayPastFoe(Grid end, Direction way)
    {
        bool isOnHisWay = _waiting.Count > 0 || Hero.MoveSystem.HasMovedWithin(Sight.HandSeconds);
        Direction along = Last?.Dir ?? Hero.Direction;
        return
            isOnHisWay
            && Character.Ahead(end, way)?.GridEntity is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } }
            && Flight.FreeAhead(end, along) is { } next
            && Flight.LeadsOut(next, way)
            ? along
            : null;
    }
}
