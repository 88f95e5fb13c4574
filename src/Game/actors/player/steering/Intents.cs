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

    /// <summary>Whether the hero is to step out of the red as soon as he can.</summary>
    public bool LeadOut => steering.Flight.IsWayOut(Goal);

    Player Hero => steering.Hero;

    /// <summary>Decides as a key does. False when that comes too early in a step or blow, and is dropped.</summary>
    public bool TryDecide(BufferedIntent intent)
    {
        bool isKept = InputBufferSettings.Keeps(Hero);
        if (isKept)
            Decide(intent);
        return isKept;
    }

    public void Decide(BufferedIntent intent)
    {
        if (steering.Flight.StepsAfter(_waiting, Goal, intent) is { } steps)
            _waiting.AddRange(steps);
        else if (LeadOut && !steering.Flight.IsStepOut(intent))
        {
            // He was to go deeper into the red.
            if (intent.IsTap && Hero.ThisGrid is { } cell && Refuge.FreeAhead(cell, intent.Dir) is not null)
                Hero.Refuse(intent.Dir);
            return;
        }
        else
        {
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
        if (!LeadOut)
            Forget();
    }

    public void Forget() => _waiting.Clear();

    /// <summary>
    /// What the hero is to do as soon as he can; null for nothing, or while a press leads better out of the red.
    /// </summary>
    /// <param name="press">The one that isn't over yet; null for none.</param>
    public BufferedIntent? DueBeside(Press? press) =>
        Next is { } next && !steering.Flight.IsBetter(press, next) ? next : null;

    /// <summary>Lets the hero do what comes next, if he can by now.</summary>
    /// <inheritdoc cref="DueBeside"/>
    public void CarryOut(Press? press)
    {
        if (DueBeside(press) is not { } intent)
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
}
