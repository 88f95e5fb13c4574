using Engine;
using Xunit;

public sealed class InfoBannersTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Banners_of_a_dungeon_follow_each_other_until_the_room_is_left()
    {
        EventManager events = EventManager.Instance;
        SceneObject boost = Hub.banners.boostInfoPopup.Object,
            power = Hub.banners.overPowerInfoPopup.Object;
        Hub.banners.ShowDungeonEntry(true, true);
        _driver.Run(3.4f);
        Assert.Equal((true, false), (boost.IsActive, power.IsActive));
        _driver.Run(0.5f);
        Assert.Equal((false, true), (boost.IsActive, power.IsActive));
        Hub.banners.ShowDungeonEntry(true, true);
        events.OnRoomExit?.Invoke(null);
        _driver.Run(4);
        Assert.Equal((false, false), (boost.IsActive, power.IsActive));
    }

    [Fact]
    public void A_banner_that_was_cut_off_does_not_stand_there_for_ever()
    {
        SceneObject banner = Hub.banners.karmaInfoPopup.Object,
            around = banner.Parent;
        Hub.ShowKarmaInfoMessage(2);
        _driver.Run(0.5f);
        Assert.True(banner.IsActive);
        around.IsOn = false;
        around.IsOn = true;
        _driver.Run(4);
        Assert.False(banner.IsActive);
    }

    [Fact]
    public void A_banner_leaves_the_life_of_a_boss_in_sight()
    {
        FixedCanvasManager hud = _driver.Open<FixedCanvasManager>();
        hud.SetBossHpVisible(true);
        Hub.ShowKarmaInfoMessage(2);
        _driver.Run(0.5f);
        Area life = hud.bossBar.Object.Get<Box>().AreaOnCanvas,
            told = Hub.banners.karmaInfoPopup.Object.Get<Box>().AreaOnCanvas;
        Assert.InRange(told.Most.Y, life.Least.Y - 40, life.Least.Y);
    }

    [Fact]
    public void A_new_blessing_is_told_in_front_of_the_open_popup()
    {
        SceneObject banner = Hub.banners.blessingUnlockBanner.Object,
            home = banner.Parent;
        int place = banner.Place;
        PopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open();
        _driver.Run(0.3f);
        Hub.ShowBlessingUnlockedBanner(null, "UI_OwnedQuantity", 1, 3);
        Assert.Equal("보유 3", Hub.banners.blessingUnlockBanner.unlockInfoText.Value);
        Assert.True(banner.Parent == popup.Object.Parent && banner.Place > popup.Object.Place);
        _driver.Run(0.5f);
        Hub.banners.blessingUnlockBanner.ShowRawText(null, "Nova", 1);
        _driver.Run(1.3f);
        Assert.Equal((home, place, false), (banner.Parent, banner.Place, banner.IsActive));
    }
}
