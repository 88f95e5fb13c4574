/// <summary>
/// Between the presses and the rules. Each press is judged at the moment at which it was made, though it is told later;
/// the hero needs his time for each blow, and a press just before its end waits for it.
/// </summary>
public sealed class MoonCollectAttackTimeline
{
    public const double BufferSeconds = 0.06,
        DeliveryGraceSeconds = 0.025;
    const int MostQueued = 64;

    readonly List<Press> _queue = new(16);
    readonly MoonCollectRhythmRun _run;
    readonly double _interval;
    Press? _pending,
        _pendingPair;
    double _nextAttack = double.NegativeInfinity;

    /// <param name="interval">How long the hero can't strike again.</param>
    public MoonCollectAttackTimeline(MoonCollectRhythmRun run, double interval)
    {
        if (!(interval > 0 && double.IsFinite(interval)))
            throw new ArgumentException("The time between two blows must be above 0.", nameof(interval));
        _run = run;
        _interval = interval;
    }

    /// <summary>Lane, moment of the press, moment of the blow, and what became of it.</summary>
    public event Action<MoonCollectDirection, double, double, MoonCollectJudgement>? Attacked;

    /// <summary>Presses that were told too late to count.</summary>
    public int RejectedLateInputs { get; private set; }

    public bool HasPending => _pending is not null;

    public void Enqueue(MoonCollectDirection direction, double time)
    {
        if (!double.IsFinite(time) || _queue.Count == MostQueued)
            return;
        int at = _queue.Count;
        while (at > 0 && _queue[at - 1].time > time)
            at--;
        _queue.Insert(at, new(direction, time));
    }

    public void Update(double time)
    {
        while (_queue.Count > 0 && _queue[0].time <= time)
        {
            Press press = _queue[0];
            // The press leaves the queue first, since a listener to the blow may clear it.
            _queue.RemoveAt(0);
            PressNow(press.direction, press.time);
        }
        ConsumePending(time);
        double reached = time - DeliveryGraceSeconds;
        // The rules never get past a press that is still to be judged.
        if (_pending is { } waiting)
            reached = Math.Min(reached, waiting.time);
        _run.Advance(reached);
    }

    public MoonCollectJudgement PressNow(MoonCollectDirection direction, double time)
    {
        ConsumePending(time);
        if (_run.Finished || time < 0)
            return MoonCollectJudgement.None;
        if (_run.SongTime > time + MoonCollectRhythmRun.Same)
        {
            RejectedLateInputs++;
            return MoonCollectJudgement.None;
        }
        if (time < _nextAttack && !_run.CanFollowup(direction, time))
        {
            if (_nextAttack - time > BufferSeconds)
                return MoonCollectJudgement.Recovering;
            var press = new Press(direction, time);
            if (_pending is { } first && _run.IsPairInput(first.direction, first.time, direction, time))
                _pendingPair = press;
            else
            {
                _pending = press;
                _pendingPair = null;
            }
            return MoonCollectJudgement.Buffered;
        }
        _pending = null;
        _pendingPair = null;
        return Execute(direction, time, time);
    }

    /// <summary>Forgets what was pressed. The hero's blow still takes its time.</summary>
    public void ClearInput()
    {
        _queue.Clear();
        _pending = null;
        _pendingPair = null;
    }

    void ConsumePending(double time)
    {
        if (_pending is not { } press || time < _nextAttack)
            return;
        double execution = _nextAttack;
        Press? pair = _pendingPair;
        _pending = null;
        _pendingPair = null;
        if (_run.Finished)
            return;
        Execute(press.direction, press.time, execution);
        if (pair is { } other)
            Execute(other.direction, other.time, execution);
    }

    MoonCollectJudgement Execute(MoonCollectDirection direction, double inputTime, double executionTime)
    {
        double previous = _nextAttack;
        _nextAttack = executionTime + _interval;
        MoonCollectJudgement judgement = _run.Attack(direction, inputTime);
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good)
        {
            int note = _run.LastResolvedNote;
            if (_run.IsDoubleHit(note))
                _nextAttack = executionTime + Math.Min(_interval, _run.HalfBeatSeconds(note));
            // Both sides of a pair are one blow.
            if (_run.IsOppositeHit(note))
                _nextAttack = Math.Max(executionTime, previous);
        }
        Attacked?.Invoke(direction, inputTime, executionTime, judgement);
        return judgement;
    }

    public readonly record struct Press(MoonCollectDirection direction, double time);
}
