using Engine;

/// <summary>
/// One stage of the list: its title, its stars, and whether the missing ones can be won without a fight.
/// </summary>
public sealed class CampaignStageListRowUI : Component
{
    public required Text stageNameText;
    public required Box starsRoot,
        canClearIndicator,
        cursor;
    public required Image star1,
        star2,
        star3;
    public required Picture filledStar,
        emptyStar;
    public required Button button;

    /// <summary>The room below the title, with and without something that stands there.</summary>
    public float aboveWord = 40,
        aboveNothing = 10;

    /// <summary>The room to the right of the title, beside the stars and without them.</summary>
    public float besideStars = 190,
        besideNothing = 20;

    public void Show(StageChoice of, CampaignDifficulty difficulty, int stage, Action choose)
    {
        CampaignStage shown = of.At(difficulty, stage);
        int stars = CampaignProgressService.GetMaxStars(shown.Route);
        stageNameText.WriteBy(() => shown.Title);
        starsRoot.Object.IsOn = difficulty == CampaignDifficulty.Normal;
        star1.picture = Star(1);
        star2.picture = Star(2);
        star3.picture = Star(3);
        canClearIndicator.Object.IsOn = CampaignAllClear.IsAvailable(shown);
        Box title = stageNameText.Object.Need<Box>();
        title.fill = title.fill with
        {
            Right = starsRoot.Object.IsOn ? besideStars : besideNothing,
            Bottom = canClearIndicator.Object.IsOn ? aboveWord : aboveNothing,
        };
        button.isPressable = CampaignProgressService.GetEntryState(shown.Route).CanEnter;
        // The cell may have shown another stage before, and would choose that one too.
        button.ClearClicked();
        button.Clicked += choose;
        cursor.Object.IsOn = (difficulty, stage) == (of.Difficulty, of.Stage);

        Picture Star(int number) => number <= stars ? filledStar : emptyStar;
    }
}
