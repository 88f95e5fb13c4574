using System.Numerics;
using Engine;

/// <summary>Everything that is seen of a song: the scenery, the hero, the foes and the effects of strikes.</summary>
sealed class SongScene
{
    readonly MoonCollectSettings _settings;
    readonly OnBeat[] _onBeat;
    readonly Particles[] _air;
    readonly SongEchoes _echoes;
    SongFoes? _foes;

    public SongScene(MoonCollectSettings settings, PlaceLook place, SceneObject parent)
    {
        _settings = settings;
        Object = new SceneObject($"{settings.mapPrefab}_{place.stage}", parent);
        try
        {
            SceneObject map = settings.mapPrefab!.Copy(Object); // The session can't be made without it.
            Water = map.GetInChildren<SongWater>()
                ?? throw new InvalidOperationException("The map of the festival has no water.");
            Lanes = new(map);
            Water.Lay(place, settings.beatFloorColor);
            if (Water.TileCount == 0)
                throw new InvalidOperationException("달모으기 맵에 표시할 Public 타일이 없습니다.");
            _onBeat = All<OnBeat>(map);
            _air = All<Particles>(map);
            Hero = new(settings, Lanes, Object);
            _echoes = new(Object);
            // The session has checked that there is a chart.
            Blows = new(settings, Lanes, settings.GetDifficulty(1).chart!.travelBeats, Object);
        }
        catch
        {
            Object.Destroy();
            throw;
        }
    }

    public SceneObject Object { get; }
    public SongWater Water { get; }
    public SongLanes Lanes { get; }
    public SongHero Hero { get; }
    public SongBlows Blows { get; }
    public Vector2 Centre => Vector2.Transform(Lanes.Centre, Object.ToWorld);

    /// <summary>Begins a song. A measurement has no foes, so it does without this.</summary>
    public void Begin(MoonCollectRhythmRun run, MoonCollectEnemyVisual[] roster)
    {
        _foes = new(_settings, roster, run, Lanes, Object);
        run.Spawned += _foes.Spawn;
    }

    /// <summary>Clears away all that belongs to the song.</summary>
    public void End()
    {
        _foes?.End();
        _foes = null;
        _echoes.Clear();
        Blows.Clear();
        Hero.Reset();
    }

    public void ClearFoes() => _foes?.Clear();

    /// <summary>
    /// Lets a foe or heart leave that was struck or has reached the hero. Returns null if it isn't shown.
    /// </summary>
    public SongFoe? Resolve(int note, MoonCollectDirection lane, MoonCollectJudgement judgement, double time)
    {
        if (_foes?.Of(note) is not { } foe)
            return null;
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good)
        {
            Blows.Kill(foe.Place, lane, judgement == MoonCollectJudgement.Perfect);
            if (foe.OtherPlace is { } other)
                Blows.Kill(other, MoonCollectEnemyVisual.Opposite(lane), judgement == MoonCollectJudgement.Perfect);
        }
        if (judgement is MoonCollectJudgement.Miss or MoonCollectJudgement.RecoveryPassed)
            foe.Vanish();
        else
            foe.Resolve(time, judgement == MoonCollectJudgement.Recover);
        return foe;
    }

    public void Echo(bool isPerfect) => _echoes.Begin(Hero.Figure, isPerfect);

    public void ShowFoes(double time, float beat) => _foes?.Show(time, beat);

    public void Mark(in MoonCollectTimingCue next, in MoonCollectTimingCue after) => _foes?.Mark(next, after);

    /// <summary>Moves on the effects that run by themselves, in real time.</summary>
    public void Step(float seconds)
    {
        Blows.Step(seconds);
        _echoes.Step(seconds);
    }

    public void HoldAir(bool isHeld)
    {
        foreach (Particles particles in _air)
            particles.IsHeld = isHeld;
    }

    /// <param name="beat">Null while no song is played.</param>
    public void Move(double? beat, double beatSeconds)
    {
        foreach (OnBeat piece in _onBeat)
            piece.Show(beat, beatSeconds);
    }

    static T[] All<T>(SceneObject map)
        where T : class
    {
        var found = new List<T>();
        map.GetAllInChildren(found, alsoInactive: true);
        return [.. found];
    }
}
