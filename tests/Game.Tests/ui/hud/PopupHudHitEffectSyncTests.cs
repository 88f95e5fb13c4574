/*
 * Checks that the edge image of a popup flashes in the colours of damage and healing, fades, and
 * doesn't keep a flash while the popup is off.
 */
using Engine;
using Xunit;

public sealed class PopupHudHitEffectSyncTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_popup_over_the_HUD_lights_up_its_own_edges()
    {
        HealthSystem health = _driver.Put<Player>("warrior", 4, 4).HealthSystem;
        var popup = new SceneObject("Popup");
        Image edge = new SceneObject("HitEffect", popup).Add(new Image());
        // Nobody hands the image over, so the child has to exist before this component is added.
        popup.Add(new PopupHudHitEffectSync());
        health.TakeDamage(Fighters.Hit(10));
        Assert.Equal(HudHitFlash.DamageRgb.WithAlpha(0.5f), edge.tint);
        health.Heal(5);
        Assert.Equal(HudHitFlash.HealRgb.WithAlpha(0.5f), edge.tint);
        _driver.Run(0.6f);
        Assert.Equal(0, edge.tint.A);
        // Closed in the middle of a flash, it is dark when it opens again.
        health.Heal(5);
        // No time passes between off and on, so only the switching itself can have darkened the
        // edge.
        popup.IsOn = false;
        popup.IsOn = true;
        Assert.Equal(0, edge.tint.A);
    }
}
