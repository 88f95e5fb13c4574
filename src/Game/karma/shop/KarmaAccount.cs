using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>What the server and the karma shop tell each other.</summary>
public sealed class KarmaAccount(KarmaManager karma)
{
    const float AgainSeconds = 5;

    static readonly TimeSpan _noneFor = TimeSpan.FromSeconds(60);

    /// <summary>Levels that were bought after the first death, and that the server doesn't know yet.</summary>
    readonly Dictionary<KarmaShopStatType, int> _untold = [];

    /// <summary>Until then the server isn't asked for gifts, since it has just handed over all.</summary>
    TimeSpan _emptyUntil;

    /// <summary>Call it when another account signs in.</summary>
    public void Forget()
    {
        _untold.Clear();
        _emptyUntil = default;
    }

    public void Owe(KarmaShopStatType stat, int level) => _untold[stat] = level;

    /// <summary>
    /// False when the server hasn't heard of all levels. The next call tells them again, which does no harm.
    /// </summary>
    public async Task<bool> TellLevels()
    {
        bool isTold = true;
        foreach ((KarmaShopStatType stat, int level) in _untold.ToArray())
        {
            ServerAnswer<WalletPersistentStateResponse> told = await BackendClient.Ask(
                BackendClients.Wallet.SetPermanentLevelAsync(
                    new() { permanentType = $"{stat}", level = level },
                    CancellationToken.None
                )
            );
            if (KarmaShopRecords.TryTake(told.Said, told.Asked) && _untold.GetValueOrDefault(stat) == level)
                _untold.Remove(stat);
            else
                isTold = false;
        }
        return isTold;
    }

    /// <summary>Takes the gifts that wait on the server for the next run. False when it doesn't answer.</summary>
    public async Task<bool> TakeGrants()
    {
        if (karma.Clock.SinceStart < _emptyUntil)
            return true;
        string run = RunId;
        ServerAnswer<WalletPersistentStateResponse> told = await BackendClient.Ask(
            BackendClients.Wallet.ConsumePendingGrantsAsync(new() { idempotencyKey = run }, CancellationToken.None)
        );
        if (!KarmaShopRecords.TryTake(told.Said, told.Asked))
        {
            if (told.Said is null && run.Length > 0)
                karma.After(AgainSeconds, TryAgain);
            return false;
        }
        _emptyUntil = karma.Clock.SinceStart + _noneFor;
        foreach (WalletPendingGrantEntry grant in told.Said.consumedPendingGrants ?? [])
            if (Enum.TryParse(grant.type, ignoreCase: true, out KarmaShopConsumableType type))
                Give(type, Math.Max(1, grant.quantity), grant.grantId);
        return true;

        // Perhaps only the answer was lost. Asked with the same key, the server tells again what it has given.
        void TryAgain()
        {
            if (RunId == run)
                TakeGrants().Watch("taking what waits for the run");
        }
    }

    /// <summary>Reads which blessings the account has unlocked, perhaps on another device.</summary>
    public static async Task ReadBlessings()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return;
        ServerAnswer<BlessUnlockResponseFb> told = await BackendClient.Ask(
            BackendClients.Bless.GetUnlocksAsync(forceRefresh: false, CancellationToken.None)
        );
        if (
            told.Granted is not { } answer
            || RewardSettlement.IsProtectedFromRead(RewardSettlement.BlessingsBarrierKey, told.Asked)
        )
            return;
        SaveLoadDataManager.Instance.ApplyBlessUnlockSnapshot(
            answer.unlockedBlessItemIds,
            answer.discoveredBlessItemIds,
            save: false
        );
    }

    /// <summary>Empty in the camp.</summary>
    static string RunId =>
        SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true, runId: { Length: > 0 } run } ? run : "";

    /// <summary>Gives a gift at once, since the run has begun already.</summary>
    void Give(KarmaShopConsumableType type, int count, string grantId)
    {
        const string Reason = "client_grant";
        ItemManager items = ItemManager.Instance;
        switch (type)
        {
            case KarmaShopConsumableType.Gold:
                items.AddGold(count);
                break;
            case KarmaShopConsumableType.Key:
                items.AddKeys(count);
                break;
            case KarmaShopConsumableType.Pickaxe:
                items.AddPickaxes(count);
                break;
            // Tickets and star seeds go through the account's own messages, which the server counts once for each gift.
            case KarmaShopConsumableType.EquipmentGachaNormal:
                Game.Own<FoundThings>().Give(ItemIDType.EquipmentTicketNormal, count, Reason, grantId);
                break;
            case KarmaShopConsumableType.StarSeed:
                Game.Own<FoundThings>().Give(ItemIDType.StarSeed, count, Reason, grantId);
                break;
            default:
                if (KarmaGoods.TryGive(type, count))
                    karma.Goods.TryLiftCurses();
                break;
        }
    }
}
