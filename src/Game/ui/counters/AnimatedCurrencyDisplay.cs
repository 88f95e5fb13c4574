using System.Collections;
using System.Numerics;
using System.Text;
using Engine;

/// <summary>
/// A number on a screen. When it changes it swells for a moment, and shows beside the new value what was gained or
/// lost.
/// </summary>
public sealed class AnimatedCurrencyDisplay : Component
{
    /// <summary>A value that comes just after a scene has loaded is the first one, and no change to show.</summary>
    const float SceneSettleSeconds = 0.5f;

    public float diffDisplayDuration = 0.5f,
        diffFadeDuration = 0.15f,
        scaleUpDuration = 0.1f,
        scaleDownDuration = 0.15f;

    /// <summary>How much larger the number gets, as a share of its size.</summary>
    public float scaleBoost = 0.3f;

    /// <summary>The colour of the number at rest. Without it the text keeps its own.</summary>
    public Color? mainColor;
    public Color positiveColor = new(0.35f, 0.85f, 0.3f),
        negativeColor = new(0.9f, 0.3f, 0.3f);

    /// <summary>Icons that swell with the text.</summary>
    public SceneObject[] extraScaleTargets = [];

    readonly StringBuilder _written = new(32);
    readonly List<SceneObject> _scaleTargets = [];
    Routine? _animation;
    Sequence? _swelling;
    Tween? _fading;
    int _currentValue;
    bool _isInitialized;

    public static IFormatProvider NumberFormatProvider => Texts.Writing;

    public string Suffix { get; set; } = "";
    public bool UseCompactFormat { get; set; }

    /// <summary>Used instead of the plain and the compact format.</summary>
    public Func<int, string>? CustomFormatter { get; set; }

    /// <summary>Looked up each time, since a screen may set the value before <see cref="Created"/>.</summary>
    Text ValueText => Object.Need<Text>();

    /// <summary>The counter on a text, which is added when it is first asked for.</summary>
    public static AnimatedCurrencyDisplay On(Text text) =>
        text.Object.Get<AnimatedCurrencyDisplay>() ?? text.Object.Add(new AnimatedCurrencyDisplay());

    /// <summary>The number of a reward, never shortened: "x12,000".</summary>
    public static string FormatCount(int count) => "x" + FormatNumber(count);

    public static string FormatNumber(int value) => value.ToString("N0", NumberFormatProvider);

    /// <summary>Rounded, while damage numbers are cut off: 12,350 is 12.4K.</summary>
    public static string FormatCompactNumber(int value)
    {
        long size = Math.Abs((long)value);
        if (size < 10_000)
            return FormatNumber(value);
        bool isMillions = size > 9_999_999;
        decimal rounded = Math.Round(size / (isMillions ? 1_000_000m : 1_000m), 1, MidpointRounding.AwayFromZero);
        return $"{(value < 0 ? "-" : "")}{rounded.ToString("0.#", NumberFormatProvider)}{(isMillions ? "M" : "K")}";
    }

    public void SetValueInstant(int value)
    {
        _isInitialized = true;
        StopAnimation();
        WriteFinal(value);
    }

    public void AnimateTo(int newValue)
    {
        if (!_isInitialized || !IsActive || !Clock.IsRealOver(Game.Scenes.LoadedAt + SceneSettleSeconds))
        {
            SetValueInstant(newValue);
            return;
        }
        StopAnimation();
        WriteFinal(_currentValue);
        _animation = Run(Co_Animate(newValue));
    }

    protected override void Created()
    {
        ValueText.align = Spot.Parse("left", null);
        // Each number lies in a box, which swells with it.
        _scaleTargets.AddRange(extraScaleTargets.Prepend(Object.Parent!).Distinct());
        foreach (SceneObject target in _scaleTargets)
            target.LocalScale = Vector2.One;
    }

    protected override void Disabled()
    {
        StopAnimation();
        if (_isInitialized)
            WriteFinal(_currentValue);
    }

    IEnumerator Co_Animate(int target)
    {
        int change = target - _currentValue;
        if (change != 0)
        {
            _currentValue = target;
            WriteWithChange(change, 1);
        }
        Scale(1 + scaleBoost, scaleUpDuration, Ease.OutBack);
        yield return Wait.RealSeconds(scaleUpDuration);
        if (change != 0)
        {
            yield return Wait.RealSeconds(diffDisplayDuration);
            _fading = Game.Tweens.Run(this, diffFadeDuration, part => WriteWithChange(change, 1 - part)).InRealTime();
            yield return _fading;
            WriteFinal(target);
        }
        Scale(1, scaleDownDuration, Ease.InBack);
    }

    void Scale(float factor, float seconds, Ease ease)
    {
        _swelling?.Kill();
        _swelling = Game.Tweens.Sequence(this);
        foreach (SceneObject target in _scaleTargets)
            _swelling.Insert(0, target.ScaleTo(factor, seconds).With(ease));
        _swelling.InRealTime();
    }

    void StopAnimation()
    {
        _animation?.Stop();
        _swelling?.Kill();
        _fading?.Kill();
        foreach (SceneObject target in _scaleTargets)
            target.LocalScale = Vector2.One;
    }

    void WriteFinal(int value)
    {
        _currentValue = value;
        if (mainColor is { } color)
            ValueText.color = color;
        ValueText.WriteBy(() => Format(value) + Suffix);
    }

    void WriteWithChange(int change, float alpha)
    {
        _written.Clear().Append(Format(_currentValue)).Append(Suffix);
        if (alpha > 0)
            _written
                .Append("\u00a0<color=#")
                .Append(Hex(change > 0 ? positiveColor : negativeColor, alpha))
                .Append('>')
                .Append(FormatChange(change))
                .Append("</color>");
        ValueText.Value = _written.ToString();
    }

    string Format(int value) =>
        CustomFormatter?.Invoke(value) ?? (UseCompactFormat ? FormatCompactNumber(value) : FormatNumber(value));

    string FormatChange(int change)
    {
        string sign = change > 0 ? "+" : "";
        if (CustomFormatter is { } format)
            return (change > 0 ? "+" : "-") + format(Math.Abs(change));
        if (UseCompactFormat || Math.Abs(change) > 999)
            return sign + FormatCompactNumber(change);
        return sign + FormatNumber(change) + Suffix;
    }

    static string Hex(Color color, float alpha)
    {
        static int Byte(float part) => (int)MathF.Round(part * 255);
        return $"{Byte(color.R):X2}{Byte(color.G):X2}{Byte(color.B):X2}{Byte(alpha):X2}";
    }
}
