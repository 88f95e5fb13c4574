/*
 * Lets a player draw places from boards of prizes, and lists the open boards and his progress. The
 * account stores the drawn places by board id, and the length of such a list selects the price and
 * the middle prize's chance for the next draw. Draw checks that the board is open, takes the
 * payment, has Pick choose a place, records it, and leaves the prize and the rest of the answer to
 * Give. The middle place empties the list, so price and chance start again from their first
 * entries.
 */
using System.Globalization;

namespace Server;

/// <summary>Boards of prizes that are drawn one after another, and what each player has drawn from them.</summary>
sealed class PrizeBoards
{
    const string NotOpen = "ERR_BANNER_NOT_ACTIVE",
        TooDear = "ERR_NOT_ENOUGH_CURRENCY",
        Reason = "prize_board";

    /// <summary>
    /// The places that the player has already drawn, by board. Each period of a board has an id of its own.
    /// </summary>
    public Dictionary<string, List<int>> drawn = [];

    /// <summary>
    /// Lists the boards from OpenTo, which Draw also uses, so a board that isn't listed can't be
    /// drawn from. The weights are equal because Pick gives the remaining outer places equal
    /// shares. The middle's chance is told separately, by the number of places already drawn.
    /// </summary>
    [Function("gachaGetDimensionSummonConfig")]
    static GachaDimensionSummonConfigResponse GetBoards(Account account, GachaDimensionSummonConfigRequest asked) =>
        new()
        {
            ok = true,
            banners =
            [
                .. OpenTo(account)
                    .Select(static open => new GachaDimensionBannerFb
                    {
                        id = open.Id,
                        name = open.Board.title,
                        characterType = $"{open.Board.hero}",
                        enabled = true,
                        endUtc = open.UntilMs / 1000,
                        costType = Rewards.NameOf(open.Board.paidWith),
                        costs = open.Board.prices,
                        pool =
                        [
                            .. open.Board.prizes.Select(static prize => new GachaDimensionBannerPoolItemFb
                            {
                                itemId = Rewards.NameOf(prize.item),
                                weight = 1,
                                amount = prize.count,
                                grade = prize.grade,
                            }),
                        ],
                        specialPoolIndex = PrizeBoard.Middle,
                        specialProbabilities = open.Board.chances,
                    }),
            ],
        };

    /// <summary>
    /// Tells the stored lists without asking which boards are open. A finished period can still
    /// appear, since old ids are only removed by a paid draw.
    /// </summary>
    [Function("gachaGetDimensionSummonProgress")]
    static GachaDimensionSummonProgressResponse GetProgress(Account account) =>
        new()
        {
            ok = true,
            entries =
            [
                .. account
                    .Get<PrizeBoards>()
                    .drawn.Select(static board => new GachaDimensionSummonProgressEntryFb
                    {
                        bannerId = board.Key,
                        drawnIndices = board.Value,
                    }),
            ],
        };

    [Function("gameGachaDrawDimensionSummon")]
    static GachaDimensionSummonDrawResponse Draw(Account account, GachaDimensionSummonDrawRequest asked)
    {
        // An id that isn't open is refused before anything is paid or stored, so the ids that end
        // up in the record come from the content and not from the request.
        if (OpenTo(account).FirstOrDefault(one => one.Id == asked.bannerId) is not { Board: var board })
            return new() { error = NotOpen, bannerId = asked.bannerId };
        Dictionary<string, List<int>> all = account.Get<PrizeBoards>().drawn;
        List<int> gone = all.GetValueOrDefault(asked.bannerId) ?? [];
        // The number of drawn places is the index: with two places gone, the third draw costs
        // prices[2]. So prices and chances need an entry for each count that can occur, from none
        // up to all places but the middle.
        int price = board.prices[gone.Count];
        var answer = new GachaDimensionSummonDrawResponse
        {
            bannerId = asked.bannerId,
            currencyKey = Rewards.NameOf(board.paidWith),
        };
        // The payment comes before the pick, so a refusal leaves the drawn places as they were and
        // still tells the balance.
        if (!Rewards.TryTake(account, board.paidWith, price, Reason))
        {
            answer.error = TooDear;
            answer.totalDrawn = gone.Count;
            answer.remainingCurrency = Rewards.CountOf(account, board.paidWith);
            return answer;
        }
        // Clears out old periods here, so that the record doesn't grow with each new one.
        // IsLongOver reads the day from the end of the id: one that ends with "_20000" began on
        // day 20000. ToList completes the search before the first removal.
        foreach (string old in all.Keys.Where(id => IsLongOver(account, id)).ToList())
            all.Remove(old);
        int place = Pick(board, gone);
        // After the main prize in the middle, the board starts again with all prizes.
        all[asked.bannerId] = place == PrizeBoard.Middle ? [] : [.. gone, place];
        // Counts after the list was updated, so it is 0 when the middle place was drawn.
        answer.totalDrawn = all[asked.bannerId].Count;
        Give(account, board, place, price, answer);
        return answer;
    }

    /// <param name="price">The price that was paid for the draw.</param>
    static void Give(Account account, PrizeBoard board, int place, int price, GachaDimensionSummonDrawResponse answer)
    {
        Prize prize = board.prizes[place];
        Rewards.Give(account, new() { item = prize.item, count = prize.count });
        // Draw has already taken the price. Here it is only told as a negative change, and its
        // final count fills both the remaining currency and the inventory update.
        RoutedRewardEntryDto paid = Rewards.Tell(account, board.paidWith, -price);
        answer.ok = true;
        answer.remainingCurrency = paid.finalCount;
        answer.items =
        [
            new()
            {
                itemId = Rewards.NameOf(prize.item),
                amount = prize.count,
                grade = prize.grade,
                poolIndex = place,
            },
        ];
        answer.inventoryUpdates = [new() { itemId = answer.currencyKey, remainingCount = paid.finalCount }];
        answer.authorityUpdates = new()
        {
            version = 1,
            counts = [paid, Rewards.Tell(account, prize.item, prize.count)],
        };
    }

    static int Pick(PrizeBoard board, List<int> gone)
    {
        // The middle place has a chance of its own, and the other places still there share the
        // rest evenly. With 9 prizes, 2 of them gone and a chance of 0.1, 6 others are left, and
        // each gets 0.9 / 6 = 0.15.
        double middle = board.chances[gone.Count];
        List<int> around =
        [
            .. Enumerable
                .Range(0, board.prizes.Count)
                .Where(place => place != PrizeBoard.Middle && !gone.Contains(place)),
        ];
        // When all the others are gone, the middle is the only candidate, and the division by the
        // count of the others isn't reached.
        return Dice.Pick([
            (PrizeBoard.Middle, middle),
            .. around.Select(place => (place, (1 - middle) / around.Count)),
        ]);
    }

    /// <summary>The id of a board ends with the day on which its period began.</summary>
    static bool IsLongOver(Account account, string id) =>
        account.IsLongOver(long.Parse(id.Split('_')[^1], CultureInfo.InvariantCulture) * GameDays.DayMs);

    /// <summary>
    /// Pairs each board with its period at the account's current time, and leaves out those whose
    /// period is yet to begin. The id comes from the period, so a new period starts with no drawn
    /// places.
    /// </summary>
    static IEnumerable<OpenBoard> OpenTo(Account account) =>
        from board in account.Content.All<PrizeBoard>()
        let days = board.At(account.NowMs)
        where days.From <= account.NowMs
        select new OpenBoard(days.Id, board, days.Until);

    sealed record OpenBoard(string Id, PrizeBoard Board, long UntilMs);
}
