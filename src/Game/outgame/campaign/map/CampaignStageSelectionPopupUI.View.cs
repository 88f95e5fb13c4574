/*
 * Redraws the map from the chosen stage, the stake, the sweep mode and whether a request is
 * pending. Refresh calls RefreshView after a change of these, and Created calls it while no
 * chapter is chosen, so it has to cope with a missing chapter. The list's button and the dimmed
 * scene aren't part of that pass: ShowWay must run whenever the list is shown or hidden. Sink runs
 * in the pass and also each time the scene raises Sinking.
 */
using Engine;

/// <summary>What the map shows of the chosen stage, and which of its buttons can be pressed.</summary>
public sealed partial class CampaignStageSelectionPopupUI
{
    public required Text chapterTitleText,
        chapterProgressText,
        entryCostText,
        listWord;
    public required Image listIcon;
    public required Picture toList,
        toMap;
    public required Box starRewardRedDot;
    public required Color lockedPrice;

    void RefreshView()
    {
        CampaignProgressService.EntryState entry = CampaignProgressService.GetEntryState(Choice.Chosen.Route);
        sweeping.Show(Choice);
        chapterTitleText.WriteBy(() =>
            $"<chapter-number>{Game.Of<Texts>().Format("UI_Sweep_Chapter_Format", Choice.ChapterIndex + 1)}"
            + $"</chapter-number>\n{StageWords.Chapter(Choice.Chapter)}"
        );
        // Without a chapter both numbers are 0, and the text reads "0/0".
        int stages = Choice.Chapter?.GetStageCount(CampaignDifficulty.Normal) ?? 0;
        int stars = Enumerable
            .Range(0, stages)
            .Select(stage => Choice.At(CampaignDifficulty.Normal, stage).Route)
            .Sum(CampaignProgressService.GetMaxStars);
        chapterProgressText.Value = $"{stars}/{CampaignProgressService.MostStars * stages}";
        scene.ShowHell(Choice.Difficulty == CampaignDifficulty.Hard);
        plate.Show(Choice.Chosen, entry.RewardScale, stake.Multiplier);
        ShowStake(entry);
        stageLeftButton.isPressable = !IsPending && Choice.CanStep(-1);
        stageRightButton.isPressable = !IsPending && Choice.CanStep(1);
        ShowTurn(chapterLeftButton, -1);
        ShowTurn(chapterRightButton, 1);
        // A sweep under way doesn't lock this button, just as Close refuses only while a run is
        // starting.
        closeButton!.isPressable = !IsStarting; // Its file names one.
        boostButton.Object.IsOn = SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone;
        Sink();
    }

    void ShowStake(CampaignProgressService.EntryState entry)
    {
        stake.Show();
        // A pending request also gives the price its locked colour, even if stage and stake are
        // open.
        bool mayEnter = IsUnlocked(entry) && !IsPending;
        int food = RunEntry.PriceOf(stake.Multiplier);
        if (sweeping.IsChosen)
            entryCostText.Show("stage.sweep_for", food, SweepPopup.Due);
        else
            entryCostText.Show("entry.enter", food);
        enterButton.isPressable = mayEnter;
        entryCostText.color = mayEnter ? null : lockedPrice;
    }

    /// <summary>A locked chapter has a pale arrow. Before the first one and behind the last there is none.</summary>
    void ShowTurn(Button arrow, int way)
    {
        // Sets the tint anew each time, so the clear one has to come after it, and an arrow hidden
        // at the first chapter reappears on the next.
        RunStake.ShowArrow(arrow, !IsPending && Choice.CanTurn(way));
        if (!Choice.HasChapter(way))
            arrow.Object.Need<Image>().tint = Color.Clear;
    }

    /// <summary>Lets a press on a locked arrow tell which stage opens it.</summary>
    void Explain(Button arrow, Func<CampaignStage?> needed)
    {
        // Adds a handler with each call, so it is called once per arrow, from Created. The needed
        // stage is asked for at the press and thus fits the current choice.
        LockedPress asked = arrow.Object.Need<LockedPress>();
        asked.isForKeys = true;
        asked.Pressed += () =>
        {
            if (!IsPending && needed() is { } stage)
                SystemMessages.Refuse(Game.Of<Texts>().Format("UI_ReqStageClear_Info", stage.Number));
        };
    }

    void Sink()
    {
        plate.Sink(scene.Sunk);
        // The shift is set, not added to, so repeated calls don't pile up: sinking 100 at Sunk 0.5
        // gives -50 every time.
        foreach (Button arrow in new[] { stageLeftButton, stageRightButton })
            arrow.Object.Need<Box>().Shift = new(0, -scene.sinking * scene.Sunk);
    }

    void RefreshRedDot() => starRewardRedDot.Object.IsOn = CampaignStarRewardPopupUI.HasClaimableReward(Choice.Catalog);

    /// <summary>The button names what it opens: the list, or the map again.</summary>
    void ShowWay()
    {
        scene.Dim(list.IsShown);
        listIcon.picture = list.IsShown ? toMap : toList;
        listWord.Show(list.IsShown ? "stage.map" : "stage.list");
    }
}
