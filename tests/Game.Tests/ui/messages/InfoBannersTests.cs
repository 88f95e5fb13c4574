/*
 * Plays the information banners of the popup canvas in a started game and checks their order,
 * their place among popups and whether their words fit. The tests call Hub or Hub.banners, advance
 * the clock with _driver.Run and compare the activity, parent or canvas area of the banner's scene
 * object. Time matters: a banner comes, stands and goes only while the driver runs.
 */
using System.Numerics;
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
        // The second banner waits for the first: at 3.4 s only the boost banner stands, at 3.9 s
        // only the other.
        Assert.Equal((true, false), (boost.IsActive, power.IsActive));
        _driver.Run(0.5f);
        Assert.Equal((false, true), (boost.IsActive, power.IsActive));
        Hub.banners.ShowDungeonEntry(true, true);
        // Leaving the room must drop the banner that is shown and the one that waits. The 4 s that
        // follow would be enough for the second to appear.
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
        // Switching the parent off interrupts the banner midway. Once the parent is on again, the
        // banner must not stay active without anything left to end it.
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
        // Y grows upwards here: the banner's top edge lies at most 40 below the lower edge of the
        // boss bar and never overlaps it.
        Assert.InRange(told.Most.Y, life.Least.Y - 40, life.Least.Y);
    }

    [Fact]
    public void A_new_blessing_is_told_in_front_of_the_open_popup()
    {
        SceneObject banner = Hub.banners.blessingUnlockBanner.Object,
            home = banner.Parent;
        // Parent and place are kept because the banner is moved next to the popup while it is
        // shown and has to come back afterwards.
        int place = banner.Place;
        PopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open();
        _driver.Run(0.3f);
        Hub.ShowBlessingUnlockedBanner(null, "UI_OwnedQuantity", 1, 3);
        Assert.Equal("보유 3", Hub.banners.blessingUnlockBanner.unlockInfoText.Value);
        // A higher place under the same parent means that the banner is drawn in front of the
        // popup.
        Assert.True(banner.Parent == popup.Object.Parent && banner.Place > popup.Object.Place);
        // In the camp the next popup may open by itself.
        Popups.Open<SettingsPopupUI>();
        _driver.Run(0.5f);
        Assert.True(banner.IsActive);
        // A new text arrives while the banner is still away from home; it must end at the first
        // parent and place, not in the popup's layer.
        Hub.banners.blessingUnlockBanner.ShowRawText(null, "Nova", 1);
        _driver.Run(1.3f);
        Assert.Equal((home, place, false), (banner.Parent, banner.Place, banner.IsActive));
    }

    [Theory, InlineData(540, 960), InlineData(1280, 720)]
    public void News_of_each_blessing_have_room_in_every_language(int width, int height)
    {
        _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Text words = Hub.banners.blessingUnlockBanner.unlockInfoText;
        // Misfits are collected and reported together, so one run names each language and blessing
        // that needs shorter words.
        var mistakes = new List<string>();
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            // What a boss has left is told in a sentence.
            See("UI_Blessing_Unlock_Message", "");
            foreach (Bless one in _driver.Content.All<Bless>())
                See("blessing.unlocks-another", Game.Of<Texts>().Of(one.localizedName));

            void See(string about, string name)
            {
                Hub.ShowBlessingUnlockedBanner(null, about, 1, name);
                // No frame runs between showing and measuring, so the layout has to be forced
                // before the size is read.
                words.Object.Get<Box>().LayoutNow();
                Vector2 room = words.Object.Get<Box>().Size,
                    needed = words.SizeIn(room);
                // A difference of up to 1 in size is tolerated as rounding; shortened text or a
                // broken word is a mistake even if the size fits.
                if (words.IsShortened || words.BreaksWord || needed.X > room.X + 1 || needed.Y > room.Y + 1)
                    mistakes.Add($"{language}: {about} {name} needs {needed} in {room}");
            }
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));
    }
}
