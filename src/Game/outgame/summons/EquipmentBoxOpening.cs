using OutGame.Backend;

/// <summary>Opens boxes and tickets from the player's bag, which bring equipment.</summary>
sealed class EquipmentBoxOpening(SummonCalls calls)
{
    const string BoxKind = "openUnknownEq",
        TicketKind = "openEqTicket";

    readonly Dictionary<string, Task> _underWay = [];

    /// <summary>Opens boxes of unknown equipment. Null when nothing was opened.</summary>
    public Task<List<EquipmentItem>?> OpenBoxes(ItemIDType box, int count) =>
        Share($"unknownEq:{box}:{count}", count, async () =>
        {
            ServerAnswer<GachaOpenUnknownEquipmentResponse> told = await Ask(BoxKind, box, count, key =>
                BackendClients.Gacha.OpenUnknownEquipmentAsync(
                    new()
                    {
                        unknownItemType = $"{box}",
                        count = count,
                        idempotencyKey = key,
                    },
                    CancellationToken.None
                )
            );
            if (told.Said is { } said)
                SummonCalls.TakeCount(said.unknownItemField, said.remainingUnknownCount, told.Asked, said.idempotent);
            if (told.Granted is not { } answer)
                return null;
            List<EquipmentItem> pieces = Take(answer.results, answer.equipment, told.Asked, answer.idempotent);
            return pieces.Count > 0 ? pieces : null;
        });

    /// <summary>Turns tickets into equipment, or whatever else they bring. Null when nothing came.</summary>
    public Task<List<RewardPopup.RewardItemData>?> UseTickets(ItemIDType ticket, int count) =>
        Share($"eqTicket:{ticket}:{count}", count, async () =>
        {
            ServerAnswer<GachaOpenEquipmentTicketResponse> told = await Ask(TicketKind, ticket, count, key =>
                BackendClients.Gacha.OpenEquipmentTicketAsync(
                    new()
                    {
                        ticketItemType = $"{ticket}",
                        count = count,
                        idempotencyKey = key,
                    },
                    CancellationToken.None
                )
            );
            if (told.Said is { } said)
                SummonCalls.TakeCount(said.ticketItemField, said.remainingTicketCount, told.Asked, said.idempotent);
            if (told.Granted is not { } answer)
                return null;
            Take(answer.results, answer.equipment, told.Asked, answer.idempotent);
            List<RewardPopup.RewardItemData> shown = RewardsOf(answer.results);
            SummonCalls.ReadCounts(shown);
            return shown.Count > 0 ? shown : null;
        });

    /// <summary>
    /// Without an answer, the server is asked once more: the boxes may be gone from the bag by now, and then nobody
    /// could ask again to see what was in them.
    /// </summary>
    async Task<ServerAnswer<T>> Ask<T>(string kind, ItemIDType thing, int count, Func<string, Task<T>> send)
        where T : class
    {
        UntoldChanges.Opened.Add($"{thing}");
        ServerAnswer<T> told = await calls.Draw(new(kind, $"{thing}:{count}", $"{kind}:{thing}:{count}:"), async key =>
            (await RewardClaim.WhenPaid(() => send(key))).OrFail()
        );
        if (!told.IsUnanswered)
            UntoldChanges.Opened.Remove($"{thing}");
        return told;
    }

    /// <summary>Lists currencies and equipment. Pieces that this release doesn't know are left out.</summary>
    static List<RewardPopup.RewardItemData> RewardsOf(List<GachaOpenInventoryResultEntryFb> results)
    {
        List<RewardPopup.RewardItemData> rewards = [];
        foreach (GachaOpenInventoryResultEntryFb line in results)
            if (line.rewardType.Equals("Currency", StringComparison.OrdinalIgnoreCase))
                rewards.Add(new(ItemManager.CanonicalToItemIDType(line.rewardKey), Math.Max(1, line.amount)));
            else if (SummonCalls.PieceOf(line.itemId) is not null)
                rewards.Add(new((ItemIDType)line.itemId, 1));
        return rewards;
    }

    /// <summary>Takes over all equipment, and returns the new pieces that this release knows.</summary>
    static List<EquipmentItem> Take(
        List<GachaOpenInventoryResultEntryFb> results,
        List<EquipmentEntryFb>? all,
        ReadTicket asked,
        bool isRepeated
    )
    {
        SummonCalls.TakeEquipment(all, asked, isRepeated);
        SaveLoadDataManager.Instance.SaveAccountSoon();
        return [.. results.Select(static line => SummonCalls.PieceOf(line.itemId)).OfType<EquipmentItem>()];
    }

    /// <summary>Lets two presses for the same thing share one request and its answer.</summary>
    Task<List<T>?> Share<T>(string wish, int count, Func<Task<List<T>?>> open)
    {
        if (count < 1)
            return Task.FromResult<List<T>?>(null);
        if (_underWay.TryGetValue(wish, out Task? same))
            return (Task<List<T>?>)same; // The beginning of a wish decides the type.
        Task<List<T>?> opened = OpenOnce();
        // When the disk refuses the key, the request has ended by now.
        if (!opened.IsCompleted)
            _underWay[wish] = opened;
        return opened;

        async Task<List<T>?> OpenOnce()
        {
            try
            {
                return await open();
            }
            finally
            {
                _underWay.Remove(wish);
            }
        }
    }
}
