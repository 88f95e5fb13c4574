using System.Globalization;
using Engine;

/// <summary>One value of the settings: a knob on a line, and its number. A part of one is shown in per cent.</summary>
public sealed class SettingSlider : Component
{
    public required Slider slider;
    public required Text valueText;

    /// <summary>Tells nobody, since nothing has changed.</summary>
    public void Show(float value)
    {
        slider.Set(value, tell: false);
        ShowNumber(slider.value);
    }

    protected override void Created()
    {
        slider.Changed += ShowNumber;
        ShowNumber(slider.value);
    }

    void ShowNumber(float value) =>
        valueText.Value = slider.wholeNumbers
            ? value.ToString("0", CultureInfo.InvariantCulture)
            : string.Create(CultureInfo.InvariantCulture, $"{MathF.Round(value * 100):0}%");
}
