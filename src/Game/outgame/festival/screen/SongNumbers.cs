using Engine;

/// <summary>Score and combo over a song. A number that has just grown is larger for a moment.</summary>
sealed class SongNumbers
{
    const double ComboDownSeconds = 0.12,
        ComboUpSeconds = 0.2,
        ScoreSeconds = 0.24;

    double _comboAt = double.NegativeInfinity,
        _scoreAt = double.NegativeInfinity;
    int? _score,
        _combo;

    /// <summary>Lets both numbers rest, since another song begins.</summary>
    public void Reset()
    {
        _comboAt = double.NegativeInfinity;
        _scoreAt = double.NegativeInfinity;
    }

    public void Show(Text score, int points, Text combo, int chain)
    {
        double now = Game.Current.Clock.RealTime;
        if (points != _score)
        {
            if (points > _score)
                _scoreAt = now;
            _score = points;
            score.Show(points);
        }
        if (chain != _combo)
        {
            _comboAt = chain > _combo ? now : double.NegativeInfinity;
            _combo = chain;
            combo.Show(chain);
        }
        float left = 1 - (float)Math.Clamp((now - _scoreAt) / ScoreSeconds, 0, 1);
        score.Object.LocalScale = new(1 + 0.18f * left);
        combo.Object.LocalScale = new(ComboScale(now - _comboAt));
    }

    /// <summary>The combo jumps to its largest size, shrinks a little too far and comes to rest.</summary>
    static float ComboScale(double since) =>
        since switch
        {
            >= 0 and < ComboDownSeconds => 1.5f - 0.56f * SongCurve.Smooth(since / ComboDownSeconds),
            >= ComboDownSeconds and < ComboDownSeconds + ComboUpSeconds => 0.94f
                + 0.06f * SongCurve.Smooth((since - ComboDownSeconds) / ComboUpSeconds),
            _ => 1,
        };
}
