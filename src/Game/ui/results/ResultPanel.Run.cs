using Engine;
using static TransitionCanvasManager;

/// <summary>Victory and defeat: the hero, how far he came, his board and what he brings home.</summary>
public sealed partial class ResultPanel
{
    const float HeroPopFrom = 0.6f,
        HeroPopSeconds = 0.45f;

    public required Box resultDefeatGO,
        resultVictoryGO;
    public required FigureImage defeatHero,
        victoryHero,
        borderBlockadeHero,
        moonEventHero;
    public required ResultNumbers defeatNumbers,
        victoryNumbers;
    public required FellerSign feller;
    public required Text defeatTitle;
    public required BingoBoardView defeatBoardView3x3,
        defeatBoardView4x4,
        victoryBoardView3x3,
        victoryBoardView4x4;
    public required Box defeatRewardsRoot,
        victoryRewardsRoot;
    public ResultRewardSlotDisplay[] defeatRewardSlots = [],
        victoryRewardSlots = [];

    /// <summary>The name of a single reward, or how to learn what each of several is for.</summary>
    public required Text defeatRewardsAbout,
        victoryRewardsAbout;

    /// <summary>Say what rewards are for that the player has never won before.</summary>
    public required Text defeatRewardsUses,
        victoryRewardsUses;

    public required Text defeatRewardsTitle;

    IReadOnlyList<RewardPopup.RewardItemData> _victoryRewards = [],
        _defeatRewards = [];
    bool _areGivenBack;
    RunTally? _tally;
    ResultBoardSnapshot _board;

    public void SetVictoryRewards(IReadOnlyList<RewardPopup.RewardItemData>? rewards) =>
        _victoryRewards = rewards ?? [];

    /// <param name="areGivenBack">Whether these aren't rewards, but what the player had paid for the run.</param>
    public void SetDefeatRewards(IReadOnlyList<RewardPopup.RewardItemData>? rewards, bool areGivenBack = false)
    {
        _defeatRewards = rewards ?? [];
        _areGivenBack = areGivenBack && _defeatRewards.Count > 0;
        defeatRewardsTitle.Show(_areGivenBack ? "result.given_back" : "popup.rewards");
    }

    /// <summary>Counts for the next result only. Without it the tally is taken when the result is shown.</summary>
    public void SetRunTally(RunTally tally) => _tally = tally;

    /// <summary>Counts for the next result only. Without it the board in play is shown.</summary>
    public void SetResultBoardData(
        BlessInstance?[,]? boardState,
        int boardDimension,
        bool[]? cursedSlots,
        TagColorMapping? colorMapping,
        Color[]? frameColors
    ) => _board = new(boardState, boardDimension, cursedSlots, colorMapping, frameColors);

    public void Show(bool isVictory, Action? onConfirm)
    {
        Object.IsOn = true;
        ResetMoonEvent();
        _onConfirmHandler = onConfirm;
        ShowOnly(isVictory ? resultVictoryGO : resultDefeatGO);
        TryToFill(() => FillRun(isVictory));
        Come(isVictory ? victoryConfirmButton : defeatConfirmButton, inputBlockDuration);
    }

    void FillRun(bool isVictory)
    {
        RunTally tally = TakeTally();
        RunView view = ViewOf(isVictory);
        ShowHero(view.Hero, tally);
        view.Numbers.Show(tally);
        if (!isVictory)
        {
            feller.Show(tally.Feller);
            defeatTitle.Show(GameManager.Instance.RunEnd.IsGivenUp ? "result.given_up" : "result.defeat");
        }
        FillBoard(view.SmallBoard, view.LargeBoard);
        bool isGivenBack = !isVictory && _areGivenBack;
        IReadOnlyList<RewardPopup.RewardItemData> rewards = isGivenBack
            ? _defeatRewards
            : [.. isVictory ? _victoryRewards : _defeatRewards, .. tally.Finds];
        view.RewardsRoot.Object.IsOn = rewards.Count > 0;
        Fill(view.RewardSlots, rewards);
        ItemDatabase items = DataManager.Instance.ItemDB;
        Item[] won = [.. rewards.Select(reward => items.GetItemByID((int)reward.itemType)).OfType<Item>()];
        view.About.Show(rewards is [_] && won is [var only] ? only.localizedName.Name : "popup.rewards.about");
        bool isExplained = Explain(isGivenBack ? [] : won, view.Uses);
        // The name of a single reward stands above what it is for.
        view.About.Object.IsOn = !isExplained || won.Length == 1;
    }

    RunView ViewOf(bool isVictory) =>
        isVictory
            ? new(
                victoryHero,
                victoryNumbers,
                victoryBoardView3x3,
                victoryBoardView4x4,
                victoryRewardsRoot,
                victoryRewardSlots,
                victoryRewardsAbout,
                victoryRewardsUses
            )
            : new(
                defeatHero,
                defeatNumbers,
                defeatBoardView3x3,
                defeatBoardView4x4,
                defeatRewardsRoot,
                defeatRewardSlots,
                defeatRewardsAbout,
                defeatRewardsUses
            );

    /// <summary>Shows as many rewards as there are slots.</summary>
    static void Fill(ResultRewardSlotDisplay[] slots, IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        for (int i = 0; i < slots.Length; i++)
            if (i < rewards.Count)
                slots[i]
                    .Show(
                        DataManager.Instance.ItemDB.GetItemByID((int)rewards[i].itemType),
                        AnimatedCurrencyDisplay.FormatCount(rewards[i].amount)
                    );
            else
                slots[i].Object.IsOn = false;
    }

    /// <summary>Says what new rewards are for. False when the player has won all of them before.</summary>
    static bool Explain(IReadOnlyCollection<Item> won, Text uses)
    {
        List<Item> untold = RewardUses.TakeUntold(won);
        uses.Object.IsOn = untold.Count > 0;
        if (untold.Count == 0)
            return false;
        // Several are told apart by their signs.
        bool isOnly = won.Count == 1;
        uses.WriteBy(() => RewardUses.Write(untold, hasSigns: !isOnly));
        uses.align = isOnly ? Spot.Center : null;
        GameManager.Instance.Arrival.News.NoteExplained(untold);
        return true;
    }

    RunTally TakeTally()
    {
        RunTally tally = _tally ?? RunTally.Capture();
        _tally = null;
        return tally;
    }

    /// <param name="clip">Null plays the one that the image's file names.</param>
    static void ShowHero(FigureImage hero, RunTally tally, string? clip = null)
    {
        hero.picture = tally.Hero ?? hero.picture;
        hero.Play(clip ?? hero.clip);
        hero.Object.LocalScale = new(HeroPopFrom);
        hero.Object.ScaleTo(1, HeroPopSeconds).With(Ease.OutBack).InRealTime();
    }

    void FillBoard(BingoBoardView small, BingoBoardView large)
    {
        ResultBoardSnapshot board = _board.IsValid ? _board : CaptureResultBoardFromBingoManager();
        _board = default;
        bool isLarge = board.BoardDimension == 4;
        small.Object.IsOn = !isLarge;
        large.Object.IsOn = isLarge;
        (isLarge ? large : small).UpdateBoardFromSnapshot(
            board.BoardState,
            board.BoardDimension,
            board.CursedSlots,
            board.FrameColors,
            board.ColorMapping
        );
    }

    /// <summary>The parts that the screens of victory and defeat have in common.</summary>
    readonly record struct RunView(
        FigureImage Hero,
        ResultNumbers Numbers,
        BingoBoardView SmallBoard,
        BingoBoardView LargeBoard,
        Box RewardsRoot,
        ResultRewardSlotDisplay[] RewardSlots,
        Text About,
        Text Uses
    );
}
