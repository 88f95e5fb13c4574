using Engine;

/// <summary>
/// What the player has decided while the hero was still busy. The newest decision counts, but none may keep him in the
/// red.
/// </summary>
sealed class Intents(PlayerController steering)
{
    /// <summary>The next one first. Only steps out of the red are more than one.</summary>
    readonly List<BufferedIntent> _waiting = [];

    readonly StepsOut _stepsOut = new(steering.Hero);

    /// <summary>What the hero is to do as soon as he can; null for nothing.</summary>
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
    public bool LeadOut => _stepsOut.AreNeeded && Refuge.IsAt(Goal);

    Player Hero => steering.Hero;

    /// <summary>
    /// Decides on what a key or a finger has asked for. False when that is dropped, also since it comes too early in a
    /// step or blow. Only out of the red a step never does.
    /// </summary>
    public bool Decide(PlayerController.ActionType type, Press press)
    {
        BufferedIntent intent = new(type, press.HeldWay, press.Glance);
        bool isFlight =
            _stepsOut.AreNeeded && _stepsOut.IsStepOut(intent)
            || _stepsOut.StepsAfter(_waiting, Goal, intent) is not null;
        return (isFlight || InputBufferSettings.Keeps(Hero)) && Decide(intent);
    }

    /// <summary>
    /// The first of these that is true says what becomes of that decision:
    /// <list type="number">
    /// <item>Only several steps lead out of the red, and it is one of them: it comes after those that wait.</item>
    /// <item>
    /// What waits leads out of the red, and this tap doesn't by a single step: it is dropped. A skill isn't, since the
    /// hero has charged it in place of the step.
    /// </item>
    /// <item>It takes the place of all that waits.</item>
    /// </list>
    /// </summary>
    /// <returns>False when it is dropped.</returns>
    public bool Decide(BufferedIntent intent)
    {
        if (_stepsOut.StepsAfter(_waiting, Goal, intent) is { } steps)
            _waiting.AddRange(steps);
        else if (intent.IsTap && LeadOut && !_stepsOut.IsStepOut(intent))
        {
            // He was to go deeper into the red.
            if (Hero.ThisGrid is { } cell && Character.Ahead(cell, intent.Dir) is { IsFree: true })
                Hero.Refuse(intent.Dir);
            return false;
        }
        else
        {
            Forget();
            _waiting.Add(intent);
        }
        if (Goal is { } goal)
            steering.Flight.Note(goal, intent.Glance);
        return true;
    }

    public void Forget() => _waiting.Clear();

    /// <summary>Call it in each step: lets the hero do what comes next, if he can by now.</summary>
    public void CarryOut()
    {
        // Once the red has gone the newest decision counts again, and he doesn't walk on.
        if (_waiting.Count > 0 && !_stepsOut.AreNeeded)
            _waiting.RemoveRange(0, _waiting.Count - 1);
        if (Next is not { } intent)
            return;
        if (!steering.Allowed.Permits(intent.Type))
        {
            Forget();
            steering.Skill.BreakOff();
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
        switch (intent.Type)
        {
            case PlayerController.ActionType.Tap:
                if (!steering.Taps.TryDo(intent))
                    _waiting.Insert(0, intent);
                // Once a step of a longer way fails, the next ones would lead elsewhere.
                else if (isOnWay && Hero.CurrentState != CharacterState.Moving)
                    Forget();
                break;
            case PlayerController.ActionType.HoldAndRelease:
                steering.Skill.Release();
                break;
            default:
                throw new InvalidOperationException($"A hero can't do {intent.Type}.");
        }
    }
}
