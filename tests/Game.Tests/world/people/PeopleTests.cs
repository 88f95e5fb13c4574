/*
 * Checks when a person's name is shown and which window Zeriz opens. Each test puts a person at
 * (4, 4) and the hero on a cell near her, lets game time pass, and reads Names or asks Popups for
 * a window. What Zeriz offers depends on the state given to GameManager, and in a run on the stock
 * that was saved for her room.
 */
using Engine;
using Xunit;

public sealed class PeopleTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// One step along a row or column is near enough: (3, 4) is one step from (4, 4), while (5, 5)
    /// and (4, 6) are two.
    /// </summary>
    [Theory]
    [InlineData(3, 4, true)]
    [InlineData(5, 4, true)]
    [InlineData(4, 5, true)]
    [InlineData(4, 3, true)]
    [InlineData(5, 5, false)]
    [InlineData(4, 6, false)]
    public void A_name_is_read_in_line_and_never_diagonally(int x, int y, bool isRead)
    {
        _driver.Put<NPC>("reni", 4, 4);
        _driver.Put<Player>("warrior", x, y);
        _driver.Run(0.1f);
        Assert.Equal(isRead ? ["레니"] : [], Names);
    }

    [Fact]
    public void A_name_goes_with_the_hero_and_with_its_owner()
    {
        NPC hazel = _driver.Put<NPC>("hazel", 4, 4);
        _driver.Put<Player>("warrior", 4, 3);
        _driver.Run(0.1f);
        Assert.Equal(["헤이즐"], Names);
        // S leads from (4, 3) to (4, 2), two cells from Hazel, and W leads back beside her.
        _driver.Press(Key.S);
        _driver.Run(1);
        Assert.Empty(Names);
        _driver.Press(Key.W);
        _driver.Run(1);
        Assert.Equal(["헤이즐"], Names);
        // The hero stays where he is, so the name has to follow her being switched off and on by
        // itself.
        hazel.Object.IsOn = false;
        _driver.Run(1);
        Assert.Empty(Names);
        hazel.Object.IsOn = true;
        _driver.Run(0.1f);
        Assert.Equal(["헤이즐"], Names);
        // Her speech bubble would cover her name.
        WorldSpaceCanvasRoot bubbles = _driver.Open<WorldSpaceCanvasRoot>();
        bubbles.ShowSpeechBubble(hazel.Object, "x");
        _driver.Run(1);
        Assert.Empty(Names);
        bubbles.HideSpeechBubble();
        _driver.Run(0.1f);
        Assert.Equal(["헤이즐"], Names);
    }

    [Fact]
    public void In_the_camp_Zeriz_has_quests_and_sells_nothing()
    {
        _driver.Open<PopupCanvasManager>();
        _driver.Put<Npc_Zeriz>("zeriz", 4, 4);
        _driver.Put<Player>("warrior", 4, 3);
        _driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        // Zeriz stands on the cell above, so walking against her is what starts the talk.
        _driver.Press(Key.W);
        _driver.Run(0.5f);
        Assert.Equal((false, true), (Popups.Get<NPCShopPopupUI>().IsOpen, Popups.Get<DailyQuestPopupUI>().IsOpen));
    }

    [Fact]
    public void In_a_run_Zeriz_sells_what_the_save_of_her_room_holds()
    {
        _driver.Open<PopupCanvasManager>();
        RoomController room = _driver.MakeRoom(RoomType.Shop);
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.Progress.rooms.Add(new() { floorIndex = StageManager.GetStableRoomSaveKey(room.roomData) });
        Npc_Zeriz zeriz = _driver.Put<Npc_Zeriz>("zeriz", 4, 4);
        zeriz.Object.SetParent(room.Object);
        _driver.Put<Player>("warrior", 4, 3);
        // The key is built from the room, the cell (4, 4) and the index 0, so it has to change
        // along with the place where Zeriz is put.
        room.Records.SaveZerizShopStock(
            new()
            {
                objectKey = RoomRngKeyUtility.BuildSpawnObjectKey(room.roomData, "zeriz_shop", new(4, 4, 0), 0),
                itemIds = [(int)ItemIDType.Key],
                finalPrices = [7],
                rerollCount = 2,
            },
            persistImmediately: false
        );
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        _driver.Press(Key.W);
        _driver.Run(0.5f);
        NPCShopPopupUI shop = Popups.Get<NPCShopPopupUI>();
        // The price 7 comes from the saved record, which shows that her stock wasn't rolled anew.
        Assert.Equal(
            (true, "7", true),
            (shop.IsOpen, shop.shopSlots[0].priceText.Value, shop.rerollGoldButton.IsActive)
        );
    }

    List<string> Names => [.. _driver.FindAll<InGameMessageView>().Select(view => view.Value)];
}
