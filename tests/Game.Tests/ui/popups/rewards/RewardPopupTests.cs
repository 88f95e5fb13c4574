/*
 * Shows rewards through the PopupCanvasManager in a running game and checks the reward popup and
 * the smaller popup with words about one thing. Rewards go in by Hub.rewards.Show or words by
 * Hub.OpenItemSubPopup, then _driver.Run lets the popups move, and then positions, texts and flags
 * are read. Taps go through _driver.Click, so they reach a slot as a player's would.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class RewardPopupTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_newer_reward_list_replaces_one_that_waits_or_is_read()
    {
        // An amount of 0 leaves nothing to show, so it must not make the gate busy.
        Hub.rewards.Show(ItemIDType.RedHeart, 0);
        Assert.False(ClaimUiGate.IsBusy);
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        // No time passes between the two calls, so the first list still waits and is replaced
        // unseen: only x22 appears.
        Hub.rewards.Show(ItemIDType.StarGem, 22);
        Assert.True(ClaimUiGate.IsBusy);
        _driver.Run(0.5f);
        Assert.Equal(["x22"], Amounts());
        RewardSlot only = _driver.Find<RewardSlot>();
        Assert.Equal((1, "icons/gem"), (only.Object.LocalScale.X, only.icon.picture?.Name));
        // This time the old list is already open. The new one takes its place in the same popup,
        // and seven hearts stay seven slots, as equal things aren't merged here.
        Hub.rewards.Show(Hearts(7));
        _driver.Run(0.8f);
        Assert.Equal(7, Amounts().Length);
        Assert.True(Popups.Get<RewardPopup>().IsOpen && !ClaimUiGate.IsBusy);

        string[] Amounts()
        {
            var slots = new List<RewardSlot>();
            Popups.Get<RewardPopup>().Object.GetAllInChildren(slots);
            return [.. slots.Select(slot => slot.amount.Value)];
        }
    }

    /// <summary>
    /// Four rewards fit in a row: 7 need two rows and 60 need fifteen, of which four are seen and
    /// eleven hidden.
    /// </summary>
    [Theory]
    [InlineData(7, 2, 0)]
    [InlineData(60, 4, 11)]
    public void The_list_grows_to_four_rows_and_the_others_can_be_scrolled_to(int rewards, int seen, int hidden)
    {
        const float WithOneRow = 414,
            Row = 222,
            Gap = 14;
        Hub.rewards.Show(Hearts(rewards));
        _driver.Run(0.8f);
        RewardPopup popup = Popups.Get<RewardPopup>();
        // For 60 rewards the height is 414 + 3 * 222 = 1080.
        Assert.Equal(new(736, WithOneRow + (seen - 1) * Row), popup.contentRoot.Size);
        // The hidden rows set how far the list scrolls: 11 * 222 - 14 = 2428, and 0 when all rows
        // fit.
        Assert.Equal(hidden == 0 ? 0 : hidden * Row - Gap, popup.view.Range.Y);
        // However long the list, the button must stay within reach on the canvas.
        Assert.InRange(popup.confirmButton.Object.Get<Box>().AreaOnCanvas.Least.Y, 40, 900);
    }

    [Fact]
    public void A_tap_on_a_reward_says_what_it_is_and_how_many_there_are()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Hub.rewards.Show([new(ItemIDType.CrystalStone, 10), new(ItemIDType.StarGem, 5)]);
        _driver.Run(1);
        _driver.Click(_driver.Find<RewardSlot>());
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal(
            (true, "CrystalStone", "ui/rarity-uncommon"),
            (about.IsOpen, about.CurrentItem?.Name, about.backgroundImage.picture?.Name)
        );
        // Changed while the words are already open, so the count has to follow the saved data and
        // not only be read at opening.
        _driver.Find<SaveLoadDataManager>().Server.crystalStones = 1234;
        _driver.Run(0.1f);
        Assert.Contains("1,234", about.ownedCountText.Value);
        Area cell = _driver.Find<RewardSlot>().Object.Get<Box>().AreaOnCanvas,
            body = about.contentRoot.AreaOnCanvas;
        // The words stand above the cell, and their tail is within one unit of its middle.
        Assert.True(body.Least.Y > cell.Most.Y && Math.Abs(about.tailRect.AreaOnCanvas.Middle.X - cell.Middle.X) < 1);
        // A press on the next thing closes the words about the first one.
        var slots = new List<RewardSlot>();
        Popups.Get<RewardPopup>().Object.GetAllInChildren(slots);
        _driver.Click(slots[1]);
        _driver.Run(0.5f);
        Assert.Equal((true, "StarGem"), (about.IsOpen, about.CurrentItem?.Name));
        _driver.Click(Popups.Get<RewardPopup>().confirmButton);
        _driver.Run(0.5f);
        // Confirming the rewards closes the words as well, which would otherwise point at a slot
        // that is gone.
        Assert.Equal((false, false), (about.IsOpen, Popups.Get<RewardPopup>().IsOpen));
    }

    /// <summary>
    /// A small cell gets its words above, or below when it lies near the top. One that is 1700 high
    /// around 960 reaches from 110 to 1810 and leaves no room there, so the words go to whichever
    /// side is wider.
    /// </summary>
    [Theory]
    [InlineData(540, 600, 200, 200, 0, 1)]
    [InlineData(540, 1850, 100, 100, 0, -1)]
    [InlineData(150, 960, 200, 1700, 1, 0)]
    [InlineData(930, 960, 200, 1700, -1, 0)]
    public void Words_about_a_thing_stand_beside_it_and_point_at_it(
        float x,
        float y,
        float wide,
        float high,
        int toTheRight,
        int above
    )
    {
        Box cell = _driver.Make(
            new Box
            {
                at = new(default, new(x, y)),
                pivot = new(0.5f),
                size = new(wide, high),
            }
        );
        cell.Object.SetParent(Hub.safeAreaGroup.Object);
        Hub.OpenItemSubPopup(_driver.Find<DataManager>().ItemDB.GetItemByID((int)ItemIDType.StarGem), cell);
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Area from = cell.AreaOnCanvas,
            body = about.contentRoot.AreaOnCanvas,
            tail = about.tailRect.AreaOnCanvas;
        Assert.Equal(
            (toTheRight, above),
            (
                SideOf(body.Least.X, body.Most.X, from.Least.X, from.Most.X),
                SideOf(body.Least.Y, body.Most.Y, from.Least.Y, from.Most.Y)
            )
        );
        // Only the direction along the shared edge counts: the height when the words stand at the
        // side, otherwise the horizontal place.
        Vector2 miss = tail.Middle - from.Middle;
        Assert.InRange(above == 0 ? miss.Y : miss.X, -40, 40);

        // 1 behind the other stretch, -1 before it, and 0 where they touch.
        static int SideOf(float least, float most, float otherLeast, float otherMost) =>
            least > otherMost ? 1
            : most < otherLeast ? -1
            : 0;
    }

    /// <summary>They would point past it, and could reach out of the screen.</summary>
    [Fact]
    public void Words_about_a_thing_go_when_the_window_gets_another_shape()
    {
        _driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        Hub.rewards.Show(Hearts(6));
        _driver.Run(1);
        _driver.Click(_driver.Find<RewardSlot>());
        _driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.True(about.IsOpen);
        // Turns a wide window into an upright one while the words are open. Only they go; the
        // reward list stays.
        _driver.Game.Screens.Window = new CanvasFit(540, 960).Window;
        _driver.Run(0.5f);
        Assert.Equal((false, true), (about.Object.IsActive, Popups.Get<RewardPopup>().IsOpen));
    }

    [Fact]
    public void Words_about_a_stone_count_all_stones_of_its_rarity()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver
            .Find<StoneManager>()
            .ApplyServerList(
                [
                    .. Enumerable
                        .Range(0, 37)
                        .Select(static number => new StoneSaveData
                        {
                            instanceId = $"{number}",
                            itemId = number < 35 ? 5002 : 5003,
                            equipSlotIndex = number == 0 ? 0 : -1,
                        }),
                ],
                save: false,
                markNewInventoryPin: false
            );
        Hub.rewards.Show([new((ItemIDType)5002, 1)]);
        _driver.Run(1);
        _driver.Click(_driver.Find<RewardSlot>());
        _driver.Run(0.5f);
        Assert.Contains("35", Popups.Get<ItemSubPopupUI>().ownedCountText.Value);
    }

    /// <summary>
    /// The amounts run from 1 to count, so each slot has a text of its own.
    /// </summary>
    static List<RewardPopup.RewardItemData> Hearts(int count) =>
        [.. Enumerable.Range(1, count).Select(static i => new RewardPopup.RewardItemData(ItemIDType.RedHeart, i))];
}
