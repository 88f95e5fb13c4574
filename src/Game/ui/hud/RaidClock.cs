using System.Globalization;
using Engine;

/// <summary>How long the border still holds in a raid.</summary>
public sealed class RaidClock : Component
{
    public required GunnerGuageUI borderBlockadeCorrosionGauge;
    public required Text borderBlockadeCorrosionTimeText;

    public void Show(float remainingSeconds, float durationSeconds)
    {
        Object.IsOn = true;
        durationSeconds = Math.Max(durationSeconds, 0.01f);
        remainingSeconds = Math.Clamp(remainingSeconds, 0, durationSeconds);
        borderBlockadeCorrosionGauge.SetGauge(remainingSeconds / durationSeconds);
        borderBlockadeCorrosionTimeText.Value = Format(remainingSeconds);
    }

    /// <summary>
    /// Seconds and hundredths. More than 59 seconds aren't turned into minutes. The hundredths are small, or the
    /// seconds would be taken for minutes.
    /// </summary>
    static string Format(float seconds)
    {
        int hundredths = (int)((seconds - MathF.Floor(seconds)) * 100);
        return string.Create(CultureInfo.InvariantCulture, $"0:{(int)seconds:00}<size=60%>:{hundredths:00}</size>");
    }
}
