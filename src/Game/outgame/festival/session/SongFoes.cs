using Engine;

/// <summary>All who are on the lanes. As many as a song ever shows at once are made before it begins.</summary>
sealed class SongFoes
{
    const float NextAlpha = 0.55f,
        NextScale = 0.7f;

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
            .Distinct()
            .ToDictionary(look => look, look => new SongLook(look));
        for (int i = MostAtOnce(); i > 0; i--)
            Make();
    }

    public void Spawn(int note)
    {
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

    /// <summary>The next one is told clearly, and the one after him softly.</summary>
    public void Mark(in MoonCollectTimingCue next, in MoonCollectTimingCue after)
    {
        for (int i = 0; i < _all.Count; i++)
        {
            if (_all[i] is not { IsFree: false } foe)
                continue;
            bool isNext = next.visible && next.note == foe.Note;
            if (!isNext && !(after.visible && after.note == foe.Note))
                foe.Mark(default, 1, isNext: false);
            else
            {
                Color color =
                    foe.IsHeart ? _heartMark
                    : isNext && next.perfect ? MoonCollectSession.CuePerfect
                    : MoonCollectSession.CueReady;
                foe.Mark(color.WithAlpha(isNext ? 1 : NextAlpha), isNext ? 1 : NextScale, isNext);
            }
        }
    }

    public void Clear()
    {
        foreach (SongFoe foe in _all)
            foe.Vanish();
    }

    public void End() => _object.Destroy();

    SongLook LookOf(int note)
    {
        MoonCollectNote wanted = _run.Chart.notes[note];
        bool isPair = _run.IsOppositeHit(note);
        MoonCollectEnemyVisual? look =
            isPair ? Array.Find(_roster, static look => look.oppositeHit)
            : _run.IsDoubleHit(note) ? _settings.skeleton?.visual
            : wanted.fastApproach ? Array.Find(_roster, static look => look.fastApproachOnly)
            : MoonCollectEnemyVisual.SelectForSpawn(_roster, note, _run.SpawnTime(note));
        if (look is null)
            throw new InvalidOperationException("빠른 접근 전용 개구리 리소스 연결 누락");
        // A look that doesn't fit this note makes way for the plain one.
        if (look.oppositeHit && !isPair || look.fastApproachOnly && !wanted.fastApproach)
            look = _roster[0];
        return _looks[look];
    }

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
