namespace Engine;

/// <summary>
/// Moves something seen from one value to another. It starts by itself in the next step, unless a sequence takes it. It
/// is killed with its target's life; completion never follows a kill.
/// </summary>
public class Tween : IEnding
{
    readonly Action<float>? _apply;
    readonly Action? _begin;
    readonly Tweens _tweens;

    // The object with whose life the tween ends, if its target is one or lies on one.
    readonly Ref<SceneObject> _targetLife;
    readonly bool _targetLives;
    Action? _half,
        _completed,
        _killed;
    Ease _ease = Ease.OutQuad;
    int _rounds = 1;
    float _delay;
    bool _yoyo,
        _realTime;

    // All above is set up by whoever starts the tween. From here on: how far it has come.
    double _start;
    long _startedInStep;
    bool _begun,
        _halfTold;

    internal Tween(Tweens tweens, object? target, float seconds, Action? begin, Action<float>? apply)
    {
        _tweens = tweens;
        Target = target;
        Seconds = seconds;
        _begin = begin;
        _apply = apply;
        SceneObject? on = target as SceneObject ?? (target as Component)?.Object;
        (_targetLife, _targetLives) = (on, on is not null);
        _realTime = on?.UsesRealTime ?? false;
        tweens.Add(this);
        Restart();
    }

    public object? Target { get; }

    /// <summary>The length of one round.</summary>
    public float Seconds { get; private protected set; }

    /// <summary>Completed or killed: a routine that waits for it goes on either way.</summary>
    public bool HasEnded { get; private set; }

    public virtual Tween With(Ease ease)
    {
        _ease = ease;
        return this;
    }

    public Tween After(float seconds)
    {
        _delay = seconds;
        return this;
    }

    public Tween InRealTime(bool realTime = true)
    {
        _realTime = realTime;
        Restart();
        return this;
    }

    /// <summary>With fewer than 1 round it goes on until it is killed.</summary>
    public virtual Tween Repeat(int rounds, bool yoyo = false)
    {
        (_rounds, _yoyo) = (rounds, yoyo);
        return this;
    }

    public Tween AtHalf(Action then)
    {
        _half += then;
        return this;
    }

    public Tween OnCompleted(Action then)
    {
        _completed += then;
        return this;
    }

    public Tween OnKilled(Action then)
    {
        _killed += then;
        return this;
    }

    /// <summary>
    /// Stops where it stands, or at its end. Only <see cref="OnKilled"/> is told. The members of a sequence that is
    /// killed at its end are completed, and tell so.
    /// </summary>
    public void Kill(bool atEnd = false)
    {
        if (HasEnded)
            return;
        if (atEnd && _rounds >= 1)
        {
            Begin();
            Apply(_yoyo && _rounds % 2 == 0 ? 0 : 1);
        }
        HasEnded = true;
        KillMembers();
        _killed.Tell("tween", Target);
    }

    internal void Step(Clock clock)
    {
        if (HasEnded || clock.Step <= _startedInStep)
            return;
        if (HasLostTarget)
        {
            Kill();
            return;
        }
        double now = _realTime ? clock.RealTime : clock.Time,
            passed = now - _start - _delay;
        if (passed < -Clock.Same)
            return;
        try
        {
            Show(passed);
        }
        catch (Exception problem)
        {
            Log.Error($"[tween] one on {Target ?? "nothing"} failed", problem);
            Kill();
        }
    }

    /// <summary>Shows the state after that many seconds, and raises the events that were passed on the way.</summary>
    internal void Show(double passed)
    {
        Begin();
        bool isOver = _rounds >= 1 && passed >= Seconds * _rounds - Clock.Same;
        (int round, float part) = isOver ? (_rounds - 1, 1) : At(passed);
        Apply(_yoyo && round % 2 == 1 ? 1 - part : part);
        if (!_halfTold && !HasEnded && part >= 0.5f)
        {
            _halfTold = true;
            _half.Tell("tween", Target);
        }
        if (!isOver || HasEnded)
            return;
        HasEnded = true;
        _completed.Tell("tween", Target);
    }

    /// <summary>Called by the sequence that takes the tween in, and keeps its time from now on.</summary>
    internal void Join() => _tweens.Remove(this);

    internal bool HasLostTarget => _targetLives && _targetLife.Now is null;

    internal virtual bool Moves(object target) => !HasEnded && Target == target;

    internal virtual void KillFor(object target, bool atEnd)
    {
        if (Target == target)
            Kill(atEnd);
    }

    internal float FullSeconds => _delay + (_rounds < 1 ? float.PositiveInfinity : Seconds * _rounds);
    internal float Delay => _delay;

    private protected virtual void KillMembers() { }

    private protected virtual void Apply(float part) => _apply?.Invoke(_ease.At(part));

    /// <summary>The round that runs after that many seconds, and the part of it that has passed.</summary>
    (int Round, float Part) At(double passed)
    {
        if (Seconds <= 0)
            return (0, 1);
        int round = (int)(passed / Seconds);
        return (round, (float)(passed / Seconds - round));
    }

    void Begin()
    {
        if (_begun)
            return;
        _begun = true;
        _begin?.Invoke();
    }

    void Restart() =>
        (_start, _startedInStep) = (_realTime ? _tweens.Clock.RealTime : _tweens.Clock.Time, _tweens.Clock.Step);
}
