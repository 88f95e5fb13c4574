namespace Server;

/// <summary>The boards of prizes, and what each player has drawn from them.</summary>
sealed class PrizeBoards
{
    /// <summary>The places that are empty, by board. Each time it comes, a board has another name.</summary>
    public Dictionary<string, List<int>> drawn = [];

    [Function("gachaGetDimensionSummonConfig")]
    static GachaDimensionSummonConfigResponse GetBoards(Account account, GachaDimensionSummonConfigRequest asked) => new()
    {
        ok = true,
        banners = [.. from board in account.Content.All<PrizeBoard>() let days = board.At(account.NowMs) where days.From <= account.NowMs select new GachaDimensionBannerFb
        {
            id = days.Id, name = board.title, characterType = $"{board.hero}", enabled = true, endUtc = days.Until / 1000, costType = Rewards.NameOf(board.paidWith), costs = board.prices,
            pool = [.. board.prizes.Select(static prize => new GachaDimensionBannerPoolItemFb { itemId = Rewards.NameOf(prize.item), weight = 1, amount = prize.count, grade = prize.grade })],
            specialPoolIndex = PrizeBoard.Middle, specialProbabilities = board.chances,
        }],
    };

    [Function("gachaGetDimensionSummonProgress")]
    static GachaDimensionSummonProgressResponse GetProgress(Account account) =>
        new() { ok = true, entries = [.. account.Get<PrizeBoards>().drawn.Select(static board => new GachaDimensionSummonProgressEntryFb { bannerId = board.Key, drawnIndices = board.Value })] };
}
