using Xunit;

public sealed class SecondChapterTests : IDisposable
{
    readonly ModeGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>Otherwise it opens at the hard stages of the first chapter, where he was last.</summary>
    [Fact]
    public void The_news_of_it_lead_to_the_map_that_shows_it()
    {
        _game.Clear(49);
        NewContentPopup news = PopupCanvasManager.Instance.newContent;
        Assert.True(news.Open(news.chapter2));
        _game.Driver.Run(0.5f);
        _game.Driver.Click(news.goButton);
        CampaignStageSelectionPopupUI map = Popups.Get<CampaignStageSelectionPopupUI>();
        _game.Driver.StepUntil(() => map.IsOpen, 10);
        Assert.Equal((false, "main_002", 0), (news.IsActive, map.Choice.Chapter?.chapterId, map.Choice.Stage));
    }
}
