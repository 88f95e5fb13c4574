using Engine;
using Xunit;

public sealed class SmallGaugeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Energy_fills_one_icon_after_the_other()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        hero.AttributeSystem!.SetBaseStat(StatType.Energy, 25); // Heroes have one.
        hero.AttributeSystem.ForceRecalculate();
        var row = new SceneObject("Energy");
        List<Image> icons = [.. Enumerable.Range(0, 4).Select(i => new SceneObject($"{i}", row).Add(new Image()))];
        row.Add(new EnergyBarUI { icons = icons }).Initialize(hero);
        _driver.Run(0.4f);
        Assert.Equal([(true, 1), (true, 1), (true, 0.5f), (false, 1)], icons.Select(icon => (icon.Object.IsOn, icon.tint.A)));
    }

    [Fact]
    public void A_popup_over_the_HUD_lights_up_its_own_edges()
    {
        HealthSystem health = _driver.Put<Player>("warrior", 4, 4).HealthSystem!; // Heroes have one.
        var popup = new SceneObject("Popup");
        Image edge = new SceneObject("HitEffect", popup).Add(new Image());
        popup.Add(new PopupHudHitEffectSync());
        health.TakeDamage(new() { DamageAmount = 10 });
        Assert.Equal(HudHitFlash.DamageRgb.WithAlpha(0.5f), edge.tint);
        health.Heal(5);
        Assert.Equal(HudHitFlash.HealRgb.WithAlpha(0.5f), edge.tint);
        _driver.Run(0.6f);
        Assert.Equal(0, edge.tint.A);
    }

    [Fact]
    public void The_picker_goes_round_all_vibrations()
    {
        var box = new SceneObject("Picker");
        Button Add(string name) => new SceneObject(name, box).Add(new Button());
        Text name = new SceneObject("name", box).Add(new Text());
        HapticPickerController picker = box.Add(new HapticPickerController { leftButton = Add("left"), rightButton = Add("right"), playButton = Add("play"), nameLabel = name });
        picker.leftButton.Press();
        Assert.Equal($"{Enum.GetValues<HapticType>()[^1]}", name.Value);
        picker.rightButton.Press();
        Assert.Equal("None", name.Value);
    }
}
