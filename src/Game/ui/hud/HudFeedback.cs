using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Lights at the edges of the screen: a flash when the hero loses or gains something, and a heartbeat while his life is
/// low.
/// </summary>
public sealed class HudFeedback : Component
{
    public required Image hitEffectImage,
        hpAlertImage;
    public float hitEffectDuration = 0.5f;

    /// <summary>Seconds from one heartbeat to the next.</summary>
    public float hpAlertCycle = 2;
    public float hpAlertPeakAlpha = 0.2f;

    Routine? _flash,
        _alarm;
    bool _isLow;
    int _satiety;

    /// <summary>Replaces a flash that is still seen.</summary>
    public void Flash(Color color, float peakAlpha = HudHitFlash.DefaultPeakAlpha)
    {
        _flash?.Stop();
        _flash = Run(HudHitFlash.CoFade(hitEffectImage, color, peakAlpha, hitEffectDuration));
    }

    /// <summary>Being called again with the same value doesn't disturb the heartbeat.</summary>
    public void SetAlarm(bool isLow)
    {
        if (isLow == _isLow)
            return;
        _isLow = isLow;
        _alarm?.Stop();
        _alarm = isLow ? Run(Co_Beat()) : null;
    }

    protected override void Enabled()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        purse.OnSatietyChanged += SatietyChanged;
        _satiety = purse.Satiety;
    }

    protected override void Disabled() => UserCurrencyManager.Instance.OnSatietyChanged -= SatietyChanged;

    void SatietyChanged(int satiety)
    {
        // Food comes back with time, too. In a run players don't see it, and wondered about the light.
        if (satiety > _satiety && FixedCanvasManager.Instance.panels.IsCampShown)
            Flash(HudHitFlash.SatietyRecoverRgb, HudHitFlash.SatietyRecoverPeakAlpha);
        _satiety = satiety;
    }

    IEnumerator Co_Beat()
    {
        float cycle = Math.Max(hpAlertCycle, Clock.StepSeconds);
        try
        {
            while (true)
            {
                double start = Clock.RealTime;
                Sfx.Play(SfxId.Player_LowHp_Heartbeat);
                while (!Clock.IsRealOver(start + cycle))
                {
                    float part = (float)(Clock.RealTime - start) / cycle;
                    SetAlarmAlpha(hpAlertPeakAlpha / 2 * (1 - MathF.Cos(MathF.Tau * part)));
                    yield return null;
                }
            }
        }
        finally
        {
            SetAlarmAlpha(0);
        }
    }

    void SetAlarmAlpha(float alpha) => hpAlertImage.tint = hpAlertImage.tint.WithAlpha(alpha);
}
