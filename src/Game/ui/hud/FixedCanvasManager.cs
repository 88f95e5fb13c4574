using Engine;

/// <summary>
/// What always lies over the game, in the camp and in runs. Others ask it for all that they need of the HUD; what they call leads
/// to the parts below.
/// </summary>
public sealed class FixedCanvasManager : Singleton<FixedCanvasManager>
{
    /// <summary>Fades and locks all of it.</summary>
    public required Group canvasGroup;
    public required HudPanels panels;
    public required HudFeedback feedback;

    public Image HitEffectImage => feedback.hitEffectImage;
    public float HitEffectDuration => feedback.hitEffectDuration;

    public void SetPanelForState(GameManager.GameState state) => panels.SetPanelForState(state);

    public void FlashHitEffectDamage() => feedback.Flash(HudHitFlash.DamageRgb);
    public void FlashHitEffectHeal() => feedback.Flash(HudHitFlash.HealRgb);
    public void FlashHitEffectShieldRecover() => feedback.Flash(HudHitFlash.ShieldRecoverRgb, HudHitFlash.ShieldRecoverPeakAlpha);
    public void FlashHitEffectSatietyRecover() => feedback.Flash(HudHitFlash.SatietyRecoverRgb, HudHitFlash.SatietyRecoverPeakAlpha);
    public void SetHpAlertActive(bool active) => feedback.SetAlarm(active);
}
