using Engine;

/// <summary>A gauge that fills from the left, in one colour for each of two states.</summary>
public sealed class GunnerGuageUI : Component
{
    public Slider? slider;
    public Image? uiColor;
    public Color normalColor = Color.White,
        gatlingColor = Color.White;

    Image? _fillImage;
    bool _isGatlingMode;

    public void Initizlize()
    {
        _isGatlingMode = false;
        EnsureStableFillMode();
        ApplyColor();
        SetGauge(0);
    }

    /// <param name="value">From 0 to 1.</param>
    public void SetGauge(float value)
    {
        EnsureStableFillMode();
        value = Math.Clamp(value, 0, 1);
        if (_fillImage is { } image)
            image.filled = value;
        else
            slider?.Set(value);
    }

    public void SetGatlingMode(bool active)
    {
        if (_isGatlingMode == active)
            return;
        _isGatlingMode = active;
        ApplyColor();
    }

    /// <summary>The gauge has nothing to show for a single shot.</summary>
    public void Shoot() { }

    protected override void Created() => EnsureStableFillMode();

    /// <summary>With an image only its filling moves, and the slider, which would set it too, rests.</summary>
    void EnsureStableFillMode()
    {
        if (_fillImage is not null || (uiColor ?? slider?.fill) is not { } image)
            return;
        _fillImage = image;
        image.fillFrom = FillFrom.Left;
        image.keepsShape = false;
        image.filled = 0;
        if (slider is { } moved)
            moved.IsOn = false;
    }

    void ApplyColor()
    {
        if (_fillImage is { } image)
            image.tint = _isGatlingMode ? gatlingColor : normalColor;
    }
}
