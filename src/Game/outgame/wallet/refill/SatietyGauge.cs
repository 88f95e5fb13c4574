using Engine;

/// <summary>Shows the satiety. When it changes, the gauge moves to the new value.</summary>
public sealed class SatietyGauge : Component
{
    const float GrowSeconds = 0.4f;

    public required Image filling;
    public required Text number;

    /// <summary>How long the gauge waits, until the food has flown into it.</summary>
    public float delaySeconds;

    Tween? _growing;
    float _shown;
    int _points;
    (int Now, int Most)? _written;

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    protected override void Enabled()
    {
        Purse.OnSatietyChanged += Show;
        Write(_points = Purse.Satiety);
    }

    protected override void Disabled()
    {
        Purse.OnSatietyChanged -= Show;
        _growing?.Kill();
        _growing = null;
    }

    void Show(int points)
    {
        if (points != _points)
        {
            _points = points;
            _growing?.Kill();
            _growing = Game
                .Tweens.ValueTo(this, () => _shown, Write, points, GrowSeconds)
                .After(delaySeconds)
                .OnCompleted(() => _growing = null);
        }
        // The maximum may have changed.
        else if (_growing is null)
            Write(points);
    }

    void Write(float points)
    {
        _shown = points;
        int now = (int)MathF.Round(points),
            most = Purse.Stamina.Most;
        filling.filled = Math.Min(points / most, 1);
        if (_written == (now, most))
            return;
        _written = (now, most);
        number.Value = $"{now}/{most}";
    }
}
