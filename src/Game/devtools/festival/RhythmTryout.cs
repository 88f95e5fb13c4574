using System.Numerics;
using Engine;

/// <summary>Any song of the festival at any level, on four plain lanes, to feel how it plays.</summary>
public sealed class RhythmTryout : Tryout
{
    static readonly Color _floor = new(0.3f, 0.26f, 0.44f), _lit = new(0.5f, 0.62f, 0.85f), _now = new(1, 0.82f, 0.18f);

    public required SceneObject lanes;
    public required Figure hero;
    public required RhythmScreen hud;

    readonly MoonCollectDirection[] _lanes = Enum.GetValues<MoonCollectDirection>();
    readonly List<RhythmFoe> _foes = [];
    readonly List<(Bar Cell, MoonCollectDirection Lane, int Away)> _cells = [];
    readonly double[] _struckAt = new double[4];
    MoonCollectSettings _settings = null!; // Taken as soon as the managers are there.
    RhythmPlay? _play;
    int _song, _level = 1;
    bool _playsItself;

    protected override void Started()
    {
        _settings = MoonFesModeManager.RequireInstance().Settings!; // The managers' file names them.
        On("song", Key.N, () => Begin((_song + 1) % _settings.songs.Length, _level));
        On("level", Key.L, () => Begin(_song, _level % MoonCollectDifficulty.MaxLevel + 1));
        On("again", Key.Space, () => Begin(_song, _level));
        On("itself", Key.P, () =>
        {
            _playsItself = !_playsItself;
            if (_play is not null) _play.PlaysItself = _playsItself;
        });
        hero.picture = _settings.playerPrefab?.Get<Sprite>()?.picture;
        hero.Play(_settings.idleSide);
        foreach (MoonCollectDirection lane in _lanes)
            for (int away = 1; away <= 8; away++) _cells.Add((MakeCell(lane, away), lane, away));
        Begin(0, 1);
    }

    protected override void Update()
    {
        if (_play is not { } play) return;
        foreach (MoonCollectDirection lane in _lanes) play.SetArea(lane, hud.PadOf(lane));
        play.Step();
        if (hero.IsOver) hero.Play(_settings.idleSide);
        MoonCollectTimingCue next = MoonCollectTimingCue.Next(play.Run, play.Time, _settings.goodWindowSeconds, _settings.perfectWindowSeconds, -1);
        for (int i = _foes.Count - 1; i >= 0; i--)
        {
            _foes[i].Show(next);
            if (!_foes[i].IsOver && !play.Run.Finished) continue;
            _foes[i].End();
            _foes.RemoveAt(i);
        }
        LightCells(play);
        hud.Show(play.Run, play.Time);
    }

    protected override void Destroyed() => _play?.Dispose();

    void Begin(int song, int level)
    {
        _play?.Dispose();
        foreach (RhythmFoe foe in _foes) foe.End();
        _foes.Clear();
        Array.Fill(_struckAt, double.NegativeInfinity);
        Audio.BGM.Bgm.FadeOut(0.2f);
        (_song, _level) = (song, level);
        RhythmPlay play = _play = new(_settings, song, level) { PlaysItself = _playsItself };
        play.Run.Spawned += note => _foes.Add(new(play, _settings, note, lanes));
        play.Run.Resolved += (_, judgement) => hud.Call(judgement, play.Run);
        play.Struck += Strike;
        play.Dropped += () => hud.Call(MoonCollectJudgement.Recovering, play.Run);
        hud.Begin(_settings.songs[song].title, _settings.GetSongDifficulty(song, level));
    }

    void Strike(MoonCollectDirection lane, MoonCollectJudgement judgement)
    {
        hero.mirror = lane is MoonCollectDirection.Right or MoonCollectDirection.Up;
        hero.Play(_settings.attackSide);
        if (_play is not { } play) return;
        if (judgement is not (MoonCollectJudgement.WrongDirection or MoonCollectJudgement.Empty or MoonCollectJudgement.None)) _struckAt[(int)lane] = play.Time;
        if (judgement is not (MoonCollectJudgement.Perfect or MoonCollectJudgement.Good)) hud.Call(judgement, play.Run);
    }

    /// <summary>Every second cell on each beat, and the one beside the hero when somebody falls there.</summary>
    void LightCells(RhythmPlay play)
    {
        float beat = Math.Max(0, play.Run.Chart.BeatAtTime(play.Time)), left = 1 - (beat - MathF.Floor(beat));
        foreach ((Bar cell, MoonCollectDirection lane, int away) in _cells)
        {
            float glow = play.Time >= 0 && (away + (int)beat) % 2 == 0 ? left * left : 0;
            float struck = away == 1 ? (float)Math.Clamp(1 - (play.Time - _struckAt[(int)lane]) / 0.24, 0, 1) : 0;
            cell.tint = struck > 0 ? Color.Mix(_floor, _now, struck) : Color.Mix(_floor, _lit, glow);
        }
    }

    Bar MakeCell(MoonCollectDirection lane, int away)
    {
        const float Size = 0.92f;
        return new SceneObject("Cell", lanes) { LocalPosition = RhythmFoe.WayOf(lane) * away - new Vector2(Size / 2, 0) }.Add(new Bar { size = new(Size, Size), tint = _floor });
    }
}
