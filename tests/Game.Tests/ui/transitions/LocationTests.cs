/*
 * Checks the name and floor that are announced when a place is entered, and what hides them. The
 * tests raise the room event or call AnnounceStageLocation, run simulated time, and then read the
 * two lines or the visibility flag. The language is set on the Texts service before the
 * announcement that shall use it.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class LocationTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The room can outweigh the stage: a KarmaShop in the Sewer is announced as the rift. Places
    /// without a floor expect an empty line.
    /// </summary>
    [Theory]
    [InlineData(StageType.Sewer, RoomType.CombatNoSecret, "하수도", "Sewer", "1 / 30층", "Floor 1 / 30")]
    [InlineData(StageType.Sewer, RoomType.KarmaShop, "운명의 균열", "Rift of Fate", "1 / 30층", "Floor 1 / 30")]
    [InlineData(StageType.Camp, RoomType.Lobby, "캠프", "Camp", "", "")]
    [InlineData(StageType.TrialOfBlasphemer, RoomType.TrialOfBlasphemer, "시련", "Trial", "1 / 30층", "Floor 1 / 30")]
    [InlineData(StageType.IcePuzzle, RoomType.IcePuzzle, "얼음 퍼즐", "Ice Puzzle", "1 / 30층", "Floor 1 / 30")]
    [InlineData(StageType.Sokoban, RoomType.Sokoban, "상자 퍼즐", "Box Puzzle", "1 / 30층", "Floor 1 / 30")]
    [InlineData(StageType.GoldenGhoul, RoomType.GoldenGhoul, "황금 구울의 은신처", "Golden Ghoul Hideout", "", "")]
    [InlineData(StageType.StoneDaily, RoomType.HiddenMine, "숨겨진 광산", "Hidden Mine", "B4F", "Floor 4")]
    public void Entering_a_room_says_where_it_is(
        StageType stage,
        RoomType room,
        string korean,
        string english,
        string koreanFloor,
        string englishFloor
    )
    {
        // A stored progress of 3 is announced as floor 4 in the case of the mine, so the number
        // shown is one higher.
        SaveLoadDataManager save = _driver.Manager<SaveLoadDataManager>();
        (save.Progress.currentStage, save.Local.hiddenMineFloorProgress) = (stage, 3);
        EventManager events = _driver.Manager<EventManager>();
        _driver.Step();
        foreach (string language in new[] { "ko", "en" })
        {
            Game.Of<Texts>().Language = language;
            // In the second round the Korean announcement is still visible, so the English one
            // must replace both of its lines.
            events.OnRoomEnter?.Invoke(new Room(default, room, 80, 0, 2));
            _driver.Run(0.8f);
            Assert.Equal(
                language == "ko" ? (korean, koreanFloor) : (english, englishFloor),
                (Read("region"), Read("floor"))
            );
            Assert.True(Covers.IsStageAnnouncementVisible);
            Assert.True(_driver.Find<LocationOrnament>().IsOpen);
        }
        _driver.Run(3);
        Assert.False(Covers.IsStageAnnouncementVisible);
    }

    [Theory]
    [InlineData("ko")]
    [InlineData("en")]
    public void Every_stage_has_a_name_that_fits(string language)
    {
        Game.Of<Texts>().Language = language;
        Text line = Covers.Object.Find("TextGroup/region").Get<Text>();
        // Stages and rooms may have no key; OfType drops those nulls below. A key without a text
        // throws instead, so a missing translation fails the test by its name.
        IEnumerable<string?> keys = Enum.GetValues<StageType>()
            .Select(stage => StageNames.Of(stage).Key)
            .Concat(Enum.GetValues<RoomType>().Select(StageNames.KeyOf));
        // The box of the line is read only after an announcement and one step, and a width of zero
        // is refused, because the comparisons below depend on it.
        Covers.AnnounceStageLocation(StageType.Garden, "");
        _driver.Step();
        Vector2 room = line.Object.Get<Box>().Size;
        Assert.True(room.X > 0);
        foreach (string key in keys.OfType<string>())
        {
            line.Value = Game.Of<Texts>().Find(key) ?? throw new KeyNotFoundException(key);
            // One unit of tolerance is allowed in the width.
            Assert.True(line.SizeIn(room).X <= room.X + 1, line.Value);
        }
    }

    [Fact]
    public void The_name_of_a_place_gives_way_to_a_popup()
    {
        Covers.AnnounceStageLocation(StageType.Garden, "Floor 1 / 2");
        _driver.Run(0.5f);
        _driver.Open<GiveUpPopup>().Open();
        Assert.False(Covers.IsStageAnnouncementVisible);
        // The popup is still open. It ends the name that was there when it opened but does not
        // keep a later one away.
        Covers.AnnounceStageLocation(StageType.Harbor, "Floor 1 / 2");
        Assert.True(Covers.IsStageAnnouncementVisible);
    }

    [Fact]
    public void A_gift_hides_the_names_for_a_while()
    {
        Covers.AnnounceStageLocation(StageType.Garden, "Floor 1 / 2");
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(true);
        // Announced while the names are hidden, so it must not be seen yet but has to appear as
        // soon as the gift is gone.
        Covers.AnnounceStageLocation(StageType.Harbor, "Floor 1 / 2", 3);
        _driver.Run(0.5f);
        Assert.False(Covers.IsStageAnnouncementVisible);
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(false);
        Assert.True(Covers.IsStageAnnouncementVisible);
        Covers.HideLocationTextGroupImmediate();
        Assert.False(Covers.IsStageAnnouncementVisible);
    }

    [Fact]
    public void A_name_that_ended_behind_a_gift_does_not_come_back()
    {
        Covers.AnnounceStageLocation(StageType.Garden, "Floor 1 / 2");
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(true);
        // Long enough for the announcement to run out while hidden. Its time goes on behind the
        // gift, so nothing is left to show afterwards.
        _driver.Run(5);
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(false);
        Assert.False(Covers.IsStageAnnouncementVisible);
    }

    string Read(string line) => Covers.Object.Find("TextGroup/" + line).Get<Text>().Value;
}
