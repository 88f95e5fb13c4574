/// <summary>
/// Keeps a log of a fight at the border, with a sample for each second of game time. Pauses and changes of hero are
/// counted apart, in real time. All samples are allocated before the fight.
/// </summary>
public sealed class BorderBlockadeCombatRecorder
{
    public const int MaxSamples = 180;

    /// <summary>Larger numbers lose digits in JSON.</summary>
    const long LongestMilliseconds = (1L << 53) - 1;

    readonly BorderBlockadeCombatLog _log = new() { samples = new(MaxSamples) };
    readonly BorderBlockadeCombatSample[] _blank =
    [
        .. Enumerable.Range(0, MaxSamples).Select(static _ => new BorderBlockadeCombatSample()),
    ];
    bool _finished;
    double _startedAt,
        _battleSeconds,
        _activeSeconds,
        _pausedSeconds,
        _switchingSeconds;
    int? _lastSecond;

    public bool HasBegun => _log.battleStarted;

    public void Begin(double realtimeSeconds)
    {
        if (_finished || _log.battleStarted || !double.IsFinite(realtimeSeconds))
            return;
        _startedAt = realtimeSeconds;
        _log.battleStarted = true;
    }

    /// <param name="switching">Whether one hero has left and the next one hasn't arrived yet.</param>
    public void Tick(double scaledSeconds, double unscaledSeconds, bool paused, bool switching, int partyIndex)
    {
        if (_finished || !_log.battleStarted)
            return;
        if (paused)
            _pausedSeconds += Sane(unscaledSeconds);
        else if (switching)
            _switchingSeconds += Sane(unscaledSeconds);
        else
        {
            _battleSeconds += Sane(scaledSeconds);
            _activeSeconds += Sane(unscaledSeconds);
        }
        Sample(partyIndex);
    }

    /// <summary>Counts the health that the boss has lost. Healing is ignored.</summary>
    public void RecordHpChange(long previousHp, long currentHp, long maximumHp, int partyIndex)
    {
        if (_finished || maximumHp < 1)
            return;
        long loss = Math.Clamp(previousHp, 0, maximumHp) - Math.Clamp(currentHp, 0, maximumHp);
        if (loss <= 0)
            return;
        if (_log.damageEventCount < int.MaxValue)
            _log.damageEventCount++;
        _log.totalHpLoss = _log.totalHpLoss > long.MaxValue - loss ? long.MaxValue : _log.totalHpLoss + loss;
        _log.maxHpLoss = Math.Max(_log.maxHpLoss, loss);
        Sample(partyIndex);
    }

    /// <summary>Ends the log. Later blows don't count.</summary>
    public BorderBlockadeCombatLog Finish(double realtimeSeconds)
    {
        if (_finished)
            return _log;
        _finished = true;
        return Look(realtimeSeconds);
    }

    /// <summary>The log so far. It goes on to change.</summary>
    internal BorderBlockadeCombatLog Look(double realtimeSeconds)
    {
        _log.battleElapsedMilliseconds = Milliseconds(_battleSeconds);
        _log.wallElapsedMilliseconds = _log.battleStarted ? Milliseconds(Sane(realtimeSeconds - _startedAt)) : 0;
        _log.activeUnscaledMilliseconds = Milliseconds(_activeSeconds);
        _log.pausedMilliseconds = Milliseconds(_pausedSeconds);
        _log.switchingMilliseconds = Milliseconds(_switchingSeconds);
        return _log;
    }

    void Sample(int partyIndex)
    {
        int second = (int)Math.Min(int.MaxValue, _battleSeconds);
        if (second != _lastSecond)
        {
            _lastSecond = second;
            if (_log.samples.Count < MaxSamples)
            {
                BorderBlockadeCombatSample next = _blank[_log.samples.Count];
                next.second = second;
                _log.samples.Add(next);
            }
            else
            {
                if (_log.droppedSamples < int.MaxValue)
                    _log.droppedSamples++;
                _log.truncated = true;
            }
        }
        BorderBlockadeCombatSample now = _log.samples[^1];
        if (now.second != second)
            return;
        now.partyIndex = Math.Max(0, partyIndex);
        now.damageEventCount = _log.damageEventCount;
        now.totalHpLoss = _log.totalHpLoss;
        now.maxHpLoss = _log.maxHpLoss;
    }

    /// <summary>Keeps one impossible time from spoiling the sums of the whole log.</summary>
    static double Sane(double seconds) => double.IsFinite(seconds) ? Math.Max(0, seconds) : 0;

    static long Milliseconds(double seconds) => (long)Math.Min(LongestMilliseconds, Math.Round(seconds * 1000));
}
