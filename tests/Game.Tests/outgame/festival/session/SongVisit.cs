/*
 * Plays a song with key events fed into the input of a running game. Presses wait in a queue with
 * their song times; Step turns those due within the coming step into key events, then steps the
 * game and updates the session's view. Wait and PlayUntil repeat Step. The visit disposes of its
 * session first and then of the driver, even of one that was passed in.
 */
using Engine;

/// <summary>Somebody on the festival's water, who presses real keys.</summary>
sealed class SongVisit : IDisposable
{
    /// <summary>
    /// Indexed by the number of a MoonCollectDirection, so the order has to follow that enum.
    /// </summary>
    static readonly Key[] _keys = [Key.W, Key.D, Key.S, Key.A];

    readonly Queue<MoonCollectAttackTimeline.Press> _presses = new();

    public SongVisit(GameDriver? driver = null, MoonCollectSettings? settings = null)
    {
        Driver = driver ?? GameDriver.Start();
        Session = settings is null ? MoonFesModeManager.RequireInstance().CreateSession() : new(settings);
    }

    public GameDriver Driver { get; }
    public MoonCollectSession Session { get; }
    public MoonCollectRhythmRun Run => Session.PlayRun ?? throw new InvalidOperationException("Nothing is played.");

    /// <summary>A copy of the designers' settings, with a change for one test.</summary>
    public static MoonCollectSettings Settings(Action<MoonCollectSettings> change)
    {
        // Copies field by field, so arrays and other objects stay shared with the loaded settings.
        // A change should put a new array in place, as writing into the old one would alter those
        // too.
        var copy = new MoonCollectSettings();
        foreach (System.Reflection.FieldInfo field in typeof(MoonCollectSettings).GetFields())
            field.SetValue(copy, field.GetValue(GameDriver.SharedContent.Get<MoonCollectSettings>("moon-collect")));
        change(copy);
        return copy;
    }

    /// <summary>All that the song wants, each so much later than its music.</summary>
    public void PressAll(double lateSeconds = 0)
    {
        foreach (MoonCollectAttackTimeline.Press press in SongPlayer.WantedBy(Run).OrderBy(press => press.time))
            _presses.Enqueue(press with { time = press.time + lateSeconds });
    }

    /// <summary>
    /// Step looks at the head of the queue alone, so presses have to be queued in order of time. An
    /// early one behind a late one would wait for it.
    /// </summary>
    public void Press(MoonCollectDirection lane, double songTime) => _presses.Enqueue(new(lane, songTime));

    public void Step()
    {
        // From the end of the last step to that of the next one.
        double now = Driver.Input.StepEnd,
            offset = Session.AudioTime;
        // During a break the presses stay queued. One that is due in half a step is fed at now
        // plus half a step; one already overdue is fed at now, as Max cuts its negative wait to
        // zero.
        while (
            !Session.PlayPaused
            && _presses.TryPeek(out MoonCollectAttackTimeline.Press next)
            && next.time - offset < Clock.StepSeconds
        )
        {
            _presses.Dequeue();
            double at = now + Math.Max(0, next.time - offset);
            Driver.Input.Feed(new(at, InputKind.KeyDown, _keys[(int)next.direction]));
            Driver.Input.Feed(new(at, InputKind.KeyUp, _keys[(int)next.direction]));
        }
        Driver.Step();
        Session.UpdateView();
    }

    public void Wait(double seconds)
    {
        for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            Step();
    }

    public void PlayUntil(Func<bool> happened, double mostSeconds = 100)
    {
        // The condition is asked before each step and once more after the last, so it may come
        // true in the very last step.
        for (int steps = (int)(mostSeconds * Clock.StepsPerSecond); !happened(); steps--)
        {
            if (steps == 0)
                throw new TimeoutException($"It did not happen within {mostSeconds} s.");
            Step();
        }
    }

    public void Dispose()
    {
        Session.Dispose();
        Driver.Dispose();
    }
}
