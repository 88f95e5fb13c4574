using Engine;

/// <summary>
/// The foes and hearts on the lanes. As many of them as the song ever shows at once are made before it begins, and used
/// again and again.
/// </summary>
sealed class SongFoes
{
    /// <summary>The mark under the foe that comes after the next one.</summary>
    const float AfterAlpha = 0.55f,
        AfterScale = 0.7f;

    static readonly Color _heartMark = new(1, 0.5f, 0.72f);

    readonly MoonCollectSettings _settings;
    readonly MoonCollectEnemyVisual[] _roster;
    readonly MoonCollectRhythmRun _run;
    readonly Dictionary<MoonCollectEnemyVisual, SongLook> _looks;
    readonly SceneObject _object;
    readonly SongLanes _lanes;
    readonly List<SongFoe> _all = [];

    public SongFoes(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        SongLanes lanes,
        SceneObject parent
    )
    {
        _settings = settings;
        _roster = roster;
        _run = run;
        _lanes = lanes;
        _object = new SceneObject("Foes", parent);
        _looks = roster
            .Append(settings.skeleton?.visual)
            .OfType<MoonCollectEnemyVisual>()
            .ToDictionary(look => look, look => new SongLook(look));
        for (int i = MostAtOnce(); i > 0; i--)
            Make();
    }

    public void Spawn(int note)
    {
        // After a long hitch, those that have faded meanwhile still have to be freed.
        SongFoe foe = Free() ?? Make();
        if (_run.IsRecovery(note))
            foe.AppearAsHeart(_run, note, _settings);
        else
            foe.Appear(_run, note, LookOf(note), _settings);
    }

    public SongFoe? Of(int note)
    {
        for (int i = 0; i < _all.Count; i++)
            if (!_all[i].IsFree && _all[i].Note == note)
                return _all[i];
        return null;
    }

    public void Show(double time, float beat)
    {
        for (int i = 0; i < _all.Count; i++)
            if (!_all[i].IsFree)
                _all[i].Show(time, beat);
    }

    /// <summary>Marks the foe to strike next clearly and the one after it faintly, and no other.</summary>
    public void Mark(in MoonCollectTimingCue next, in MoonCollectTimingCue after)
    {
        for (int i = 0; i < _all.Count; i++)
        {
            SongFoe foe = _all[i];
            if (foe.IsFree)
                continue;
            if (next.visible && next.note == foe.Note)
                foe.Mark(MarkOf(foe, next.perfect), 1, isNext: true);
            else if (after.visible && after.note == foe.Note)
                foe.Mark(MarkOf(foe, isPerfect: false).WithAlpha(AfterAlpha), AfterScale, isNext: false);
            else
                foe.Mark(default, 1, isNext: false);
        }
    }

    public void Clear()
    {
        foreach (SongFoe foe in _all)
            foe.Vanish();
    }

    public void End() => _object.Destroy();

    /// <param name="isPerfect">Whether a strike would be perfect now.</param>
    static Color MarkOf(SongFoe foe, bool isPerfect)
    {
        Color color =
            foe.IsHeart ? _heartMark
            : isPerfect ? MoonCollectSession.CuePerfect
            : MoonCollectSession.CueReady;
        return color.WithAlpha(1);
    }

    SongLook LookOf(int note) =>
        _run.KindOf(note).LookOf(_settings, _roster, _run, note) is { } look
            ? _looks[look]
            : throw new InvalidOperationException("빠른 접근 전용 개구리 리소스 연결 누락");

    SongFoe? Free()
    {
        for (int i = 0; i < _all.Count; i++)
            if (_all[i].IsFree)
                return _all[i];
        return null;
    }

    SongFoe Make()
    {
        var foe = new SongFoe(_lanes, _object, _settings.hitPip);
        _all.Add(foe);
        return foe;
    }

    int MostAtOnce()
    {
        int most = 0;
        for (int i = 0; i < _run.States.Length; i++)
        {
            int there = 0;
            for (int other = 0; other < _run.States.Length; other++)
                if (
                    _run.SpawnTime(other) <= _run.SpawnTime(i)
                    && _run.ImpactTime(other) + SongFoe.FadeSeconds * 2 > _run.SpawnTime(i)
                )
                    there++;
            most = Math.Max(most, there);
        }
        return most;
    }
}
