using Engine;

/// <summary>
/// The bar beside a hero that charges, and the light that shows when to let go. Heroes who charge nothing show neither.
/// </summary>
public partial class Player
{
    public ChargeBarController chargeBar = null!; // All heroes have it from hero-body.xml.

    /// <summary>
    /// The light that shows that a stage is full. All heroes share one, unless the hero's file names another.
    /// </summary>
    public Template? chargeReadyFx;
    public SceneObject? chargeFxAnchor;

    SceneObject? _chargeReadyFxInstance;

    public virtual void BeginChargeBar()
    {
        chargeBar.BeginCharge();
        HideChargeReadyFx();
    }

    public virtual void ShowPassiveChargeBar() => chargeBar.EnsureVisible();

    /// <param name="normalized">The part of that stage, from 0 to 1.</param>
    public virtual void UpdateChargeBar(float normalized, int level)
    {
        if (UsesActiveSkillChargeBar)
            chargeBar.SetProgress(normalized, level);
    }

    public virtual void CompleteChargeBar(int level)
    {
        if (!UsesActiveSkillChargeBar)
            return;
        chargeBar.CompleteCharge(level);
        ShowChargeReadyFx();
    }

    /// <summary>Ends what a hold has shown. What steps and blows have gained stays in view.</summary>
    public virtual void HideChargeBar(bool stopReadyFx) => thisController.Skill.ShowGained(stopReadyFx);

    /// <summary>Shows that one more stage is full.</summary>
    public virtual void OneShotChargeEffect()
    {
        if (!UsesActiveSkillChargeBar)
            return;
        // Off and on again, so that each stage has its own light and sound.
        HideChargeReadyFx();
        ShowChargeReadyFx();
    }

    internal void HideChargeReadyFx() => _chargeReadyFxInstance?.IsOn = false;

    void ShowChargeReadyFx()
    {
        if (_chargeReadyFxInstance is { IsOn: true })
            return;
        _chargeReadyFxInstance ??= chargeReadyFx!.Copy(chargeFxAnchor ?? Object, default); // Created gives it one.
        _chargeReadyFxInstance.IsOn = true;
        TryPlayChargeReadySound();
    }
}
