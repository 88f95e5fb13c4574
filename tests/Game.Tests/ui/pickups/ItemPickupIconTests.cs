/*
 * Checks that the icon of a picked up item appears above the hero, follows him while it rises and
 * fades, and is switched off at the end.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ItemPickupIconTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_picked_up_icon_goes_with_the_hero()
    {
        SceneObject hero = _driver.Put<Player>("warrior", 4, 4).Object;
        Picture coin = Game.Of<PictureBook>().Find("icons/coin", out Picture? found)
            ? found
            : throw new InvalidOperationException("There is no coin.");
        ItemPickupIconManager icons = _driver.Find<ItemPickupIconManager>();
        icons.ShowItemIcon(null, hero, 1.1f);
        icons.ShowItemIcon(coin, null, 1.1f);
        // Only this call has both a picture and a hero; the two before it must be harmless.
        icons.ShowItemIcon(coin, hero, 1.1f);
        ItemPickupIconView view = _driver.Find<ItemPickupIconView>();
        Assert.Equal(hero.Position + new Vector2(0, 1.1f), view.Object.Position);
        _driver.Press(Key.D);
        _driver.Run(0.75f);
        Assert.Equal(hero.Position.X, view.Object.Position.X, 0.001f);
        // The hero has been walking for 0.75 s. The icon keeps his X and has risen from 1.1 to
        // about 1.55 above him.
        Assert.InRange(view.Object.Position.Y - hero.Position.Y, 1.5f, 1.551f);
        Assert.InRange(view.icon.tint.A, 0.05f, 0.9f);
        _driver.Run(0.2f);
        // At 0.95 s in all the icon is over.
        Assert.False(view.Object.IsActive);
    }
}
