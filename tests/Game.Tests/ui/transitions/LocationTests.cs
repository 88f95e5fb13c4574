using Engine;
using Xunit;

public sealed class LocationTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("playground");

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(StageType.Sewer, RoomType.CombatNoSecret, "하수도", "Sewer", "3 / 3 F")]
    [InlineData(StageType.Sewer, RoomType.KarmaShop, "운명의 균열", "Rift of Fate", "3 / 3 F")]
    [InlineData(StageType.Camp, RoomType.Lobby, "캠프", "Camp", "")]
    [InlineData(StageType.StoneDaily, RoomType.HiddenMine, "숨겨진 광산", "Hidden Mine", "B4F")]
    public void Entering_a_room_says_where_it_is(StageType stage, RoomType room, string korean, string english, string floor)
    {
        SceneObject managers = _driver.Find<GameManager>().Object;
        SaveLoadDataManager save = managers.Add(new SaveLoadDataManager { autoCreateIfMissing = false });
        (save.Progress.currentStage, save.Local.hiddenMineFloorProgress) = (stage, 3);
        EventManager events = managers.Add(new EventManager { autoCreateIfMissing = false });
        _driver.Step();
        foreach (string language in new[] { "ko", "en" })
        {
            Game.Of<Texts>().Language = language;
            events.OnRoomEnter?.Invoke(new Room(default, room, 80, 0, 2));
            _driver.Run(0.8f);
            Assert.Equal((language == "ko" ? korean : english, floor), (Read("region"), Read("floor")));
            Assert.True(Covers.IsStageAnnouncementVisible);
        }
        _driver.Run(3);
        Assert.False(Covers.IsStageAnnouncementVisible);
    }

    [Fact]
    public void Every_stage_has_a_name_in_both_languages()
    {
        foreach (StageType stage in Enum.GetValues<StageType>())
            if (StageNames.Of(stage).Key is { } key) Assert.NotNull(Game.Of<Texts>().Find(key));
        foreach (RoomType room in Enum.GetValues<RoomType>())
            if (StageNames.KeyOf(room) is { } key) Assert.NotNull(Game.Of<Texts>().Find(key));
    }

    [Fact]
    public void A_gift_hides_the_names_for_a_while()
    {
        Covers.AnnounceStageLocation(StageType.Garden, "1 / 2 F");
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(true);
        Covers.AnnounceStageLocation(StageType.Harbor, "1 / 2 F", 3);
        _driver.Run(0.5f);
        Assert.False(Covers.IsStageAnnouncementVisible);
        Covers.SetLocationTextGroupCanvasHiddenForDailyGiftPopup(false);
        Assert.True(Covers.IsStageAnnouncementVisible);
        Covers.HideLocationTextGroupImmediate();
        Assert.False(Covers.IsStageAnnouncementVisible);
    }

    string Read(string line) => Covers.Object.Find("TextGroup/" + line)!.Get<Text>()!.Value; // Both lines are there.
}
