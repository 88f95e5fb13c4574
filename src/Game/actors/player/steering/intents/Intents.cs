using Engine;

/// <summary>What others may know of the intents. Only <see cref="Wishes"/> change them.</summary>
interface IIntents
{
    /// <summary>Null if there are none.</summary>
    BufferedIntent? Newest { get; }

    /// <summary>
    /// The cell to which those lead that wait, or the hero's own if there are none; null if he can't get there.
    /// Somebody may stand on it, who will be struck.
    /// </summary>
    Grid? Goal { get; }

    /// <summary>Whether the hero is to step out of the red as soon as he can.</summary>
    bool LeadsOutOfRed { get; }
}

/// <summary>
/// The intents of the player, which wait until the hero is free. The newest one counts, but none may keep him in the
/// red.
/// </summary>
sealed class Intents(PlayerController steering) : IIntents
{
    /// <summary>The next one first. Only steps out of the red are more than one.</summary>
    readonly List<BufferedIntent> _waiting = [];

    readonly StepsOut _stepsOut = new(steering.Hero);

    public BufferedIntent? Newest => _waiting is [.., var newest] ? newest : null;

    public Grid? Goal
    {
        get
        {
            Grid? goal = Hero.ThisGrid;
            for (int i = 0; i < _waiting.Count && goal is not null; i++)
                goal = i == 0 || goal.IsFree ? _waiting[i].LeadsTo(goal) : null;
            return goal;
        }
    }

    public bool LeadsOutOfRed => Hero.IsEndangered && Refuge.IsAt(Goal);

    Player Hero => steering.Hero;

    /// <summary>
    /// Call it once the lesson has been asked. False if the intent is dropped. The first of these that is true says
    /// what becomes of it:
    /// <list type="number">
    /// <item>Only several steps lead out of the red, and it is one of them: it comes after those that wait.</item>
    /// <item>It leads out of the red by a single step: it takes the place of all that waits.</item>
    /// <item>What waits leads out of the red: it is dropped.</item>
    /// <item>It comes too early in a step or blow: it is dropped.</item>
    /// <item>It takes the place of all that waits.</item>
    /// </list>
    /// </summary>
    public bool TryDecide(BufferedIntent intent)
    {
        if (_stepsOut.StepsAfter(_waiting, Goal, intent) is { } steps)
        {
            _waiting.AddRange(steps);
            return true;
        }
        if (!_stepsOut.IsStepOut(intent) && TryDrop(intent))
            return false;
        Replace(intent);
        return true;
    }

    public void Forget() => _waiting.Clear();

    /// <summary>Forgets what only leads on from the cell on which the hero stood.</summary>
    public void ForgetSteps()
    {
        if (_waiting.RemoveAll(intent => intent.IsOneOfSeveralSteps) > 0)
            steering.Told?.Invoke("thrown elsewhere before he could step");
    }

    /// <summary>Call it in each step: lets the hero do what comes next, if he can by now.</summary>
    public void CarryOut()
    {
        // Once the red has gone the newest intent counts again, and the hero doesn't walk on.
        if (_waiting.Count > 1 && !Hero.IsEndangered)
            Replace(_waiting[^1]);
        if (_waiting is not [var next, ..])
            return;
        IntentResult result = next.TryDo(steering);
        if (result != IntentResult.Waits)
            steering.Told?.Invoke($"{next.Dir}: {result}");
        Action? follow = result switch
        {
            IntentResult.Waits => null,
            IntentResult.Steps => GoOn,
            IntentResult.Sticks => HasToTakeAnew(next) ? null : Forget,
            IntentResult.Refuses => RefuseNext,
            IntentResult.GivesUp => GiveUp,
            IntentResult.Strays => FindWay,
            // Those after it would lead elsewhere from here.
            IntentResult.Ends => Forget,
        };
        // What he does may have ended it already, as when it opens a popup.
        if (_waiting is [var first, ..] && ReferenceEquals(first, next))
            follow?.Invoke();
    }

    /// <summary>He is on the way to the cell of the first one, and the others lead on from there.</summary>
    void GoOn()
    {
        _waiting.RemoveAt(0);
        if (_stepsOut.LeadPastRefuge(_waiting, Goal))
            Forget();
    }

    /// <summary>
    /// Whether the hero repeats a step that slime has held. An errand does so by itself, and a player who leads him by
    /// single steps sees that one more press is needed.
    /// </summary>
    bool HasToTakeAnew(BufferedIntent step) =>
        steering.Errands.Current is null && (_waiting.Count > 1 || !step.IsOneOfSeveralSteps);

    /// <summary>As after a click further away, unless he is on his way already.</summary>
    void FindWay()
    {
        BufferedIntent strayed = _waiting[0];
        Forget();
        if (steering.Errands.Current is null && strayed.WayThere(steering) is { } errand)
            steering.Wishes.TrySend(errand);
    }

    void GiveUp()
    {
        Forget();
        steering.Wishes.GiveUp();
    }

    /// <summary>The hero stops, and the player sees that the press wasn't lost.</summary>
    void RefuseNext()
    {
        BufferedIntent step = _waiting[0];
        GiveUp();
        Game.Own<Sight>().ExpectRefusedStep(step);
        Hero.Direction = step.Dir;
        Hero.Refuse(step.Dir);
    }

    /// <summary>Drops that intent if what waits comes first, or if it is too early.</summary>
    bool TryDrop(BufferedIntent intent)
    {
        if (!LeadsOutOfRed)
        {
            bool isTooEarly = intent.IsTooEarly(Hero);
            if (isTooEarly)
                steering.Told?.Invoke("too early");
            return isTooEarly;
        }
        steering.Told?.Invoke("a step out of the red comes first");
        // The hero was to go deeper into the red, and not only where he goes anyway.
        if (
            Hero.ThisGrid is { } cell
            && intent.LeadsTo(cell) is { IsFree: true } deeper
            && deeper != _waiting[0].LeadsTo(cell)
        )
            Hero.Refuse(DirUtil.WayTo(cell, deeper));
        return true;
    }

    void Replace(BufferedIntent intent)
    {
        Forget();
        _waiting.Add(intent);
    }
}
