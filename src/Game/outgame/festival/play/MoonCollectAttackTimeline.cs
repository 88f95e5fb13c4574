/// <summary>
/// Hands the player's presses on to the rules. The game hears of a press a little after it was made, so each is judged
/// at its own moment. After a strike the hero needs some time before he can strike again: a press shortly before the
/// end of that time waits for it, and an earlier one is lost.
/// </summary>
public sealed class MoonCollectAttackTimeline
{
    public const double BufferSeconds = 0.06,
        DeliveryGraceSeconds = 0.025;
    const int MostQueued = 64;

    readonly List<Press> _queue = new(16);
    readonly MoonCollectRhythmRun _run;
    readonly double _interval;

    /// <summary>The press that waits until the hero can strike again.</summary>
    Press? _pending;

    /// <summary>A press for the other side of the same pair, which is carried out together with it.</summary>
    Press? _pendingPair;
    double _nextAttack = double.NegativeInfinity;

    /// <param name="interval">How long the hero can't strike again.</param>
    public MoonCollectAttackTimeline(MoonCollectRhythmRun run, double interval)
    {
        if (!(interval > 0 && double.IsFinite(interval)))
            throw new ArgumentException("The time between two blows must be above 0.", nameof(interval));
        _run = run;
        _interval = interval;
    }

    /// <summary>
    /// The hero strikes. Tells the lane, when it was pressed, when he strikes, and how that was judged.
    /// </summary>
    public event Action<MoonCollectDirection, double, double, MoonCollectJudgement>? Attacked;

    /// <summary>How many presses the game heard of only when their moment had already been judged.</summary>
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
            // The press leaves the queue first, since whoever hears of the strike may clear the queue.
            _queue.RemoveAt(0);
            PressNow(press.direction, press.time);
        }
        ConsumePending(time);
        double reached = time - DeliveryGraceSeconds;
        // The rules must not go on beyond the moment of a press that still waits.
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

    /// <summary>Forgets all presses. After his last strike the hero still has to wait as long as before.</summary>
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
            _nextAttack = executionTime + _run.BlowSeconds(note, _interval);
            // Both sides of a pair count as one strike, so the second doesn't make the hero wait longer.
            if (_run.IsOppositeHit(note))
                _nextAttack = Math.Max(executionTime, previous);
        }
        Attacked?.Invoke(direction, inputTime, executionTime, judgement);
        return judgement;
    }

    public readonly record struct Press(MoonCollectDirection direction, double time);
}
