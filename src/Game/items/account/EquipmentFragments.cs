using OutGame.Backend;

/// <summary>Turns fragments of equipment into boxes, each with a new piece.</summary>
public sealed class EquipmentFragments(ItemManager bag)
{
    /// <summary>The names of the grades in the reasons that the server gets, from the lowest grade on.</summary>
    static readonly IReadOnlyList<string> _grades = ["normal", "advanced", "rare", "epic", "legend"];

    bool _isConverting;

    static int ForOneBox => UserCurrencyManager.Rules.fragmentsForBox;

    /// <summary>Whether the item is a fragment, of any grade.</summary>
    public static bool IsFragment(ItemIDType item) =>
        item is >= ItemIDType.EquipmentFragmentNormal and <= ItemIDType.EquipmentFragmentLegend;

    /// <summary>Converts every grade that has enough fragments for at least one box.</summary>
    public async Task ConvertAll()
    {
        if (_isConverting)
            return;
        _isConverting = true;
        try
        {
            for (
                ItemIDType grade = ItemIDType.EquipmentFragmentNormal;
                grade <= ItemIDType.EquipmentFragmentLegend;
                grade++
            )
                if (bag.GetItemCount(grade) / ForOneBox is >= 1 and var boxes)
                    await Convert(grade, boxes * ForOneBox, "auto_equipment_fragment_convert");
        }
        finally
        {
            _isConverting = false;
        }
    }

    /// <summary>False when the count makes no whole boxes or there are too few, and when the server refuses.</summary>
    public async Task<bool> Convert(ItemIDType grade, int count, string reason)
    {
        bool isWhole = count >= ForOneBox && count % ForOneBox == 0;
        if (!IsFragment(grade) || !isWhole || count > bag.GetItemCount(grade))
            return false;
        if (!await DurableOutboundQueue.TellAll(QueueItemType.WalletMutatePersistentCurrency))
            return false;
        // Never null, since a fragment is a collected thing.
        string field = CollectedGoods.FieldOf(grade)!,
            why = $"{reason}_{_grades[grade - ItemIDType.EquipmentFragmentNormal]}";
        var request = new WalletConvertEquipmentFragmentsRequest
        {
            field = field,
            consumeCount = count,
            reason = why,
            idempotencyKey = PurseCalls.KeyOf($"{why}:{field}:{count}"),
        };
        ServerAnswer<WalletConvertEquipmentFragmentsResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.ConvertEquipmentFragmentsAsync(request, CancellationToken.None)
        );
        bool isDone = KarmaShopRecords.TryTake(answer.Said, answer.Asked);
        // The server may have converted them, and only its answer was lost. So all counts are read again.
        if (!isDone && !await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true))
            return false;
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        return isDone;
    }
}
