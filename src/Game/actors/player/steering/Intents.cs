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
        if (TryGoOnFleeing(intent) || steering.Flight.IsDue && !LeadsOut(intent))
            return;
        Clear();
        _waiting.Add(intent);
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

    /// <summary>Adds a step to a way out of the red that takes more than one: alone it would lead him nowhere.</summary>
    bool TryGoOnFleeing(BufferedIntent step)
    {
        // A click says itself where it leads.
        if (
            !step.IsTap
            || step.IsChosen
            || LeadsOut(step)
            || Hero.ThisGrid is not { } cell
            || !Flight.MayBeMeant(cell, (Next ?? step).PressedAt)
            || Goal is not { } end
            || end != cell && !end.IsFree
            || !Red.LiesOn(end)
            || Character.Ahead(end, step.Dir) is not { } next
        )
            return false;
        Direction before = Last?.Dir ?? Hero.Direction;
        // Large foes cover more cells than it seems. Whoever steps along one, and then against him, wants to get past.
        if (
            next.GridEntity is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } }
            && (_waiting.Count > 0 || Hero.MoveSystem.HasMovedWithin(Sight.HandSeconds))
            && Flight.FreeAhead(end, before) is { } along
            && Flight.LeadsOut(along, step.Dir)
        )
            _waiting.Add(step with { Dir = before });
        else if (!next.IsFree)
            return false;
        _waiting.Add(step);
        return true;
    }
}
