using Xunit;

public sealed class SecondChapterTests : IDisposable
{
    readonly ModeGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>Otherwise the map opens at the hard stages of the first chapter, where he was last.</summary>
    [Fact]
    public void The_news_of_it_lead_to_its_map_and_from_there_into_a_run()
    {
        _game.Clear(49);
        NewContentPopup news = PopupCanvasManager.Instance.newContent;
        Assert.True(news.Open(news.chapter2));
        _game.Driver.Run(0.5f);
        _game.Driver.Click(news.goButton);
        CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
        _game.Driver.StepUntil(() => map.IsOpen, 10);
        Assert.Equal((false, "main_002", 0), (news.IsActive, map.Choice.Chapter?.chapterId, map.Choice.Stage));
        // The gate is far away, and he can't leap there.
        Grid? place = ModeGame.Run.ActivePlayer.ThisGrid;
        _game.Driver.StepUntil(() => map.enterButton.isPressable, 10);
        _game.Driver.Run(0.5f);
        _game.Driver.Click(map.enterButton);
        _game.Driver.StepUntil(static () => ModeGame.Run.onTransition, 15);
        Assert.Same(place, ModeGame.Run.ActivePlayer.ThisGrid);
        _game.WaitForRun();
        Assert.Equal(StageType.ForbiddenForest, ModeGame.Save.CurrentStage);
    }
}
