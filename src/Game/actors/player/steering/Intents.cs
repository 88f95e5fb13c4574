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

    /// <summary>Null for none.</summary>
    public BufferedIntent? Next => _waiting is [var next, ..] ? next : null;

    /// <summary>
    /// What the hero is to do as soon as he can; null for nothing, or while a press that isn't over yet leads better
    /// out of the red.
    /// </summary>
    public BufferedIntent? Due => Next is { } next && !steering.Flight.IsPressedInsteadOf(next) ? next : null;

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
        if (!TryGoOnFleeing(intent))
        {
            if (steering.Flight.IsDue && !LeadsOut(intent))
            {
                // He was to go deeper into the red.
                if (intent.IsTap && Hero.ThisGrid is { } cell && Flight.FreeAhead(cell, intent.Dir) is not null)
                    Hero.Refuse(intent.Dir);
                return;
            }
            Forget();
            _waiting.Add(intent);
        }
        if (!intent.IsChosen && Goal is { } goal)
            steering.Flight.NoteTap(goal, intent.Glance);
    }

    /// <summary>
    /// Call it when the player wants something else now. But out of the red the hero still steps first.
    /// </summary>
    public void TakeBack()
    {
        if (!steering.Flight.IsDue)
            Forget();
    }

    public void Forget() => _waiting.Clear();

    /// <summary>Lets the hero do what comes next, if he can by now.</summary>
    public void CarryOut()
    {
        if (Due is not { } intent)
            return;
        if (!steering.Allowed.Permits(intent.Type))
        {
            Forget();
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
            Forget();
    }

    bool LeadsOut(BufferedIntent intent) =>
        intent.IsTap && Hero.ThisGrid is { } cell && Flight.LeadsOut(cell, intent.Dir);

    /// <summary>
    /// Adds a tap to the steps that wait, if only all of them lead out of the red. False if it stands for itself.
    /// </summary>
    bool TryGoOnFleeing(BufferedIntent tap)
    {
        if (tap is not { IsTap: true, IsChosen: false } || LeadsOut(tap) || EndInRed(tap) is not { } end)
            return false;
        if (StepAlongFoe(end, tap) is { } along)
            _waiting.Add(along);
        else if (Flight.FreeAhead(end, tap.Dir) is null)
            return false;
        _waiting.Add(tap);
        return true;
    }

    /// <summary>
    /// The cell to which the steps that wait lead, if the player was fleeing and it is red, too; else null.
    /// </summary>
    Grid? EndInRed(BufferedIntent tap) =>
        Hero.ThisGrid is { } cell
        && (Next ?? tap).Glance.MayFlee(cell)
        && Goal is { } end
        && (end == cell || end.IsFree)
        && Red.Endangers(end)
            ? end
            : null;

    /// <summary>
    /// Large foes cover more cells than it seems. Whoever steps along one, and then against him, only wants to get past
    /// him: then one more step along him comes first. Null if that isn't so.
    /// </summary>
    BufferedIntent? StepAlongFoe(Grid end, BufferedIntent tap)
    {
        bool isOnHisWay = _waiting.Count > 0 || !tap.Glance.SawHero,
            isAgainstFoe =
                Character.Ahead(end, tap.Dir)?.GridEntity is Enemy { data.gridSize: { x: > 1 } or { y: > 1 } };
        Direction along = _waiting is [.., var last] ? last.Dir : Hero.Direction;
        return isOnHisWay && isAgainstFoe && Flight.FreeAhead(end, along) is { } next && Flight.LeadsOut(next, tap.Dir)
            ? tap with
            {
                Dir = along,
            }
            : null;
    }
}
