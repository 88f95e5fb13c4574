using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static GachaManager;

/// <summary>Draws prizes from a board, one at a time, and brings the server's answer into wallet and bag.</summary>
sealed class PrizeDraws(SummonCalls calls)
{
    public const string Kind = "dimensionSummon",
        TooDear = "ERR_NOT_ENOUGH_CURRENCY";

    /// <summary>
    /// Draws a prize. Null without an answer; then the next draw from the same board tells what came, and costs
    /// nothing.
    /// </summary>
    public async Task<DimensionSummonDrawResultDto?> Draw(
        string board,
        bool skipProgressUpdate,
        bool suppressLoadingSpinner
    )
    {
        PickupCatalystConfidence.Invalidate();
        ServerAnswer<GachaDimensionSummonDrawResponse> told = await Ask(board, showLoading: !suppressLoadingSpinner);
        if (told.Said is not { } answer)
            return told.Refused is { } reason ? new() { Error = reason, RemainingCurrency = -1 } : null;
        DimensionSummonDrawResultDto result = ResultOf(answer, board);
        try
        {
            Take(answer, result, told.Asked);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            // The player owns the prize all the same.
            Log.Error("[summons] a prize could not be put away", problem);
            ReadAgain(result).Watch("reading what a draw has brought");
        }
        if (answer.ok && !skipProgressUpdate)
            MoveBoard(board, result);
        return result;
    }

    Task<ServerAnswer<GachaDimensionSummonDrawResponse>> Ask(string board, bool showLoading)
    {
        string player = AuthRuntimeContext.Uid;
        return calls.Draw(
            new(Kind, board, "dim:"),
            async key =>
                await BackendClients.Gacha.DrawDimensionSummonAsync(
                    new() { bannerId = board, idempotencyKey = key },
                    CancellationToken.None
                ) ?? throw new BackendCallException("gameGachaDrawDimensionSummon", 0, "the answer says nothing"),
            showLoading: showLoading,
            seen: _ => DailyQuestManager.Instance.ReportConfirmedProgress(DailyQuestType.HeroGacha, 1, player)
        );
    }

    /// <summary>Null for a board that is no longer there.</summary>
    static DimensionBannerData? Find(string board) =>
        ShopManager.Instance.Boards.All.FirstOrDefault(one => one.Id == board);

    static DimensionSummonDrawResultDto ResultOf(GachaDimensionSummonDrawResponse answer, string board) =>
        new()
        {
            Success = answer.ok,
            Error = answer.error,
            Idempotent = answer.idempotent,
            CurrencyKey = answer.currencyKey,
            BannerId = answer.ok ? answer.bannerId : board,
            TotalDrawn = answer.totalDrawn,
            RemainingCurrency = answer.ok || answer.error == TooDear ? answer.remainingCurrency : -1,
            Items = answer.ok
                ?
                [
                    .. answer
                        .items.Where(static item => item.amount > 0 && !string.IsNullOrWhiteSpace(item.itemId))
                        .Select(static item => new DimensionDrawItemDto(
                            item.itemId,
                            item.amount,
                            item.grade,
                            item.poolIndex
                        )),
                ]
                : [],
        };

    /// <summary>Takes the prize off the board, or begins the next one.</summary>
    public static void MoveBoard(string board, DimensionSummonDrawResultDto result)
    {
        if (result.Items.Count == 0)
            return;
        ShopManager shop = ShopManager.Instance;
        bool isWhole = Find(board)?.SpecialPoolIndex == result.Items[0].PoolIndex;
        shop.Boards.TakeProgress(
            board,
            isWhole ? [] : [.. shop.Boards.DrawnFrom(board).Union(result.Items.Select(static item => item.PoolIndex))]
        );
        // A repeated answer may be old, and other prizes may be gone since.
        if (result.Idempotent)
            shop.Boards.ReadProgress().Watch("reading the boards of prizes after a repeated draw");
    }

    /// <summary>
    /// Takes over what the draw has changed. The answer has the new counts of everything, or only what is left after
    /// paying; then the rest is read. A repeated answer has old counts, so everything is read.
    /// </summary>
    static void Take(GachaDimensionSummonDrawResponse answer, DimensionSummonDrawResultDto result, ReadTicket asked)
    {
        if (answer is { ok: true, idempotent: true })
        {
            ReadAgain(result).Watch("reading what a repeated draw has brought");
            return;
        }
        if (answer is { ok: true, authorityUpdates: { version: > 0 } told })
            TakeNewCounts(told, asked);
        else
        {
            TakePrice(answer, result, asked);
            if (answer.ok)
                ReadAgain(result).Watch("reading what a draw has brought");
        }
        if (StonesLeft(answer, result) is { } stones)
            PickupCatalystConfidence.RecordServerExact(stones, asked.AccountGeneration);
    }

    static void TakeNewCounts(GachaDimensionAuthorityUpdatesFb told, ReadTicket asked)
    {
        RewardSettlement.TakeOver(RewardSettlement.From(told.counts), asked, isRepeated: false);
        List<EquipmentService.EquipmentEntryDto> made =
        [
            .. told
                .newEquipment.Where(static piece => piece.instanceId.Length > 0)
                .Select(static piece => new EquipmentService.EquipmentEntryDto
                {
                    InstanceId = piece.instanceId,
                    ItemId = piece.itemId,
                    CurrentRarity = piece.currentRarity,
                    EnhancementLevel = piece.enhancementLevel,
                }),
        ];
        if (made.Count > 0)
            EquipmentManager.Instance.MergeServerCreatedEquipment(made);
    }

    static void TakePrice(
        GachaDimensionSummonDrawResponse answer,
        DimensionSummonDrawResultDto result,
        ReadTicket asked
    )
    {
        if (result.RemainingCurrency >= 0 && result.CurrencyKey.Length > 0)
            SummonCalls.TakeBalance(result.CurrencyKey, (int)Math.Min(result.RemainingCurrency, int.MaxValue), asked);
        foreach (GachaDimensionInventoryUpdateFb left in answer.inventoryUpdates)
            SummonCalls.TakeCount(left.itemId, left.remainingCount, asked, isRepeated: false);
    }

    /// <summary>How many catalyst stones are left. Null when the answer doesn't say it.</summary>
    static int? StonesLeft(GachaDimensionSummonDrawResponse answer, DimensionSummonDrawResultDto result)
    {
        if (answer.inventoryUpdates.FindLast(static left => IsCatalyst(left.itemId)) is { } told)
            return Math.Max(0, told.remainingCount);
        return IsCatalyst(result.CurrencyKey) && result.RemainingCurrency >= 0
            ? (int)Math.Min(result.RemainingCurrency, int.MaxValue)
            : null;
    }

    static bool IsCatalyst(string what) => AccountItems.ItemOf(what) == ItemIDType.PickupCatalystStone;

    /// <summary>Reads the part of the account where the prize belongs; after a repetition, nearly all of it.</summary>
    static async Task ReadAgain(DimensionSummonDrawResultDto result)
    {
        List<RewardSettlement.Entry> things =
        [
            .. result
                .Items.Where(static item => !IsEquipment(item))
                .Select(static item => new RewardSettlement.Entry(
                    item.ItemId,
                    item.Amount,
                    Channel: "",
                    FinalCount: -1
                )),
        ];
        if (result.Idempotent)
            await KarmaManager.ReconcileCollectionEconomyFromServerAsync();
        await RewardSettlement.Reread(
            result.Idempotent
                ? RewardSettlement.DomainsOf(things) & RewardSettlement.Domain.Keys
                : RewardSettlement.DomainsOf(things)
        );
        if (result.Items.Exists(IsEquipment))
            await EquipmentManager.Instance.Read();
    }

    static bool IsEquipment(DimensionDrawItemDto item) =>
        SummonCalls.PieceOf(AccountItems.ItemOf(item.ItemId) is { } id ? (int)id : 0) is not null;
}
