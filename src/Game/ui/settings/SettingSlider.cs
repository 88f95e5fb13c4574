using System.Globalization;
using Engine;

/// <summary>A slider of the settings with its value beside it. A value from 0 to 1 is written in percent.</summary>
public sealed class SettingSlider : Component
{
    public required Slider slider;
    public required Text valueText;

    /// <summary>Shows a value without raising <see cref="Slider.Changed"/>.</summary>
    public void Show(float value)
    {
        slider.Set(value, tell: false);
        ShowNumber(slider.value);
    }

    protected override void Created() => slider.Changed += ShowNumber;

    void ShowNumber(float value) =>
        valueText.Value = slider.wholeNumbers
            ? value.ToString("0", CultureInfo.InvariantCulture)
            : string.Create(CultureInfo.InvariantCulture, $"{MathF.Round(value * 100):0}{Texts.Percent}");
}
