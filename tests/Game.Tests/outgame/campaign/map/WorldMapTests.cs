/*
 * Drives the campaign map in a headless game through its public popup object. One test walks to
 * the dungeon entrance and checks when a press closes the map, and the other two open it directly
 * and read its labels, pictures and lit places. The Map property looks the popup up through the
 * canvas manager on each use, so it follows the game that the constructor has started.
 */
using Engine;
using Xunit;

public sealed class WorldMapTests : IDisposable
{
    readonly ModeGame _game = new();

    static WorldMapPopupUI Map => TransitionCanvasManager.Instance.worldMapUI;

    public void Dispose() => _game.Dispose();

    /// <summary>A press that comes at once was meant for something else.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_run_waits_on_the_map_for_a_touch_or_a_key(bool byKey)
    {
        // The driver must leave the map open here, because the test itself makes the presses that
        // close it.
        _game.Driver.SkipsMap = false;
        DungeonEnterPopupUI entry = Popups.Get<DungeonEnterPopupUI>();
        _game.WalkTo(entry);
        _game.Driver.Click(entry.enterButton);
        _game.Driver.StepUntil(() => Map.IsActive, maxSeconds: 10);
        // This press comes about 0.2 seconds after the map has opened and must have no effect.
        // Four seconds later the map is still open and the run still in Camp, so time alone
        // doesn't close it either.
        _game.Driver.Run(0.2f);
        Press();
        _game.Driver.Run(0.1f);
        Assert.True(Map.IsActive);
        _game.Driver.Run(4);
        Assert.Equal((true, GameManager.GameState.Camp), (Map.IsActive, ModeGame.Run.CurrentState));
        Press();
        _game.WaitForRun();
        Assert.False(Map.IsActive);

        void Press()
        {
            if (byKey)
                _game.Driver.Press(Key.W);
            else
                _game.Driver.Tap(new(540, 900));
        }
    }

    /// <summary>Its places come again after five stages, and those of the first chapter after ten.</summary>
    [Fact]
    public void It_counts_the_places_of_the_second_chapter_as_the_choice_of_stages_does()
    {
        Texts texts = Game.Of<Texts>();
        // Indices start at 0, so 7 is shown as 8. Five places go by before they repeat, and 7 is 5
        // + 2, so the third place is met for the second time and gets a II.
        SaveLoadDataManager.Instance.ActiveRun.campaignRoute = new() { chapterId = "main_002", stageIndex = 7 };
        Map.Open();
        Map.FocusStage(StageType.WhiteNightSnowfield);
        Assert.Equal($"8. {texts.Get("UI_WhiteNightSnowfield_Name")} II", Map.stageNameText.Value);
    }

    /// <summary>Won places are bright, the next one is a shadow with a name, and the rest is mist.</summary>
    [Fact]
    public void It_shows_what_is_won_and_what_comes_next()
    {
        Map.Open();
        Assert.True(Map.FocusCampaignStage(StageType.Library, animate: false));
        var places = new List<StageMapObj>();
        Map.Object.GetAllInChildren(places, alsoInactive: true);
        Assert.Equal(
            "Kitchen Library Sewer Prison Camp",
            string.Join(
                " ",
                places.Where(place => place.IsActive && place.type != StageType.Harbor).Select(place => place.type)
            )
        );
        // Read together, the three lists tell the states apart: Kitchen has a name but no light
        // and comes next, Sewer and Prison have both, and Library, though focused, has neither.
        Assert.Equal(
            "Kitchen Sewer Prison",
            string.Join(" ", places.Where(place => place.stageName.IsActive).Select(place => place.type))
        );
        Assert.Equal(
            "Sewer Prison Camp",
            string.Join(" ", places.Where(place => place.IsActive && place.Lit > 0).Select(place => place.type))
        );
        // A stage without a place on this campaign map is refused with false.
        Assert.False(Map.FocusCampaignStage(StageType.GoldenGhoul, animate: false));
        // The last place of the second chapter is its crest.
        Assert.True(Map.FocusCampaignStage(StageType.RedCanyon, animate: false));
        Assert.Equal(
            places.Find(place => place.type == StageType.FadedRoyalCapital).stageImage.picture,
            Map.goal.picture
        );
    }
}
