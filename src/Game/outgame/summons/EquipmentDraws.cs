/*
 * Buys equipment with stones and claims the piece of the player's choice, both through
 * SummonCalls.Draw, which supplies the key that each request carries. Whatever the server said is
 * used first, even from a refusal: the stones left after a draw, or the count towards the choice
 * after a claim. Equipment is taken over only from a granted answer. The two DrawCount objects
 * pass the counts on to the save and to their listeners.
 */
using OutGame.Auth;
using OutGame.Backend;
using static GachaManager;

/// <summary>Equipment for crystal stones, and the piece that the player chooses after many draws.</summary>
sealed class EquipmentDraws(SummonCalls calls, DrawCount toSure, DrawCount toChoice)
{
    /// <summary>The category of a draw for all slots.</summary>
    const string All = "All";

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// Ten draws for all slots without a pickup give "10:All:0:False:False". Changing the format
    /// would keep new wishes from matching the stored ones.
    /// </summary>
    public static SummonCalls.Wish WishFor(int count, string category = All, int pickupItemId = 0) =>
        // Stored texts end like this since the free box was of this kind, too.
        new("roll", $"{count}:{category}:{pickupItemId}:False:False");

    /// <summary>
    /// Null when nothing was granted. Otherwise the list can be shorter than the count, since
    /// pieces that PieceOf doesn't know are dropped.
    /// </summary>
    public async Task<List<EquipmentItem>?> Draw(int count, string category = All, int pickupItemId = 0)
    {
        // Read before the first await, so that the quest progress names the account that asked,
        // even if another one has signed in by the time the answer comes.
        string player = AuthRuntimeContext.Uid;
        var request = new GachaRollRequest
        {
            count = count,
            category = category,
            pickupItemId = pickupItemId,
        };
        ServerAnswer<GachaRollResponse> told = await calls.Draw(
            WishFor(count, category, pickupItemId),
            key =>
            {
                request.idempotencyKey = key;
                return BackendClients.Gacha.RollAsync(request, CancellationToken.None);
            },
            seen: drawn =>
                DailyQuestManager.Instance.ReportConfirmedProgress(
                    DailyQuestType.EquipmentGacha,
                    drawn.results.Count,
                    player
                )
        );
        // A refusal can carry a balance too, so this comes before the check for a grant.
        if (told.Said is { } said)
            SummonCalls.TakeStones(said.remainingGem, told.Asked, said.idempotent);
        if (told.Granted is not { } answer)
        {
            Refusals.TellUnpaid(told.Refused);
            return null;
        }
        TakeCounts(answer, count);
        SummonCalls.TakeEquipment(answer.equipment, told.Asked, answer.idempotent);
        Save.SaveAccountSoon();
        return [.. answer.results.Select(static piece => SummonCalls.PieceOf(piece.itemId)).OfType<EquipmentItem>()];
    }

    /// <summary>
    /// Returns a result in every case that gets past the call: without an answer it holds only
    /// ERR_NO_RESPONSE, and a refusal keeps the server's own error.
    /// </summary>
    public async Task<ClaimEquipmentPickupEventResultDto> Choose(int itemId)
    {
        ServerAnswer<GachaClaimEquipmentPickupEventResponse> told = await calls.Draw(
            new("claimPickupEvent", $"{itemId}", $"claimPickupEvent:{itemId}:"),
            key =>
                BackendClients.Gacha.ClaimEquipmentPickupEventAsync(
                    new() { itemId = itemId, idempotencyKey = key },
                    CancellationToken.None
                ),
            showLoading: false
        );
        if (told.Said is not { } answer)
            return new() { Error = "ERR_NO_RESPONSE" };
        // Also after a refusal: the player may have chosen on another device.
        toChoice.Take(answer.equipmentPickupEventCount, answer.equipmentPickupEventTarget);
        if (answer.ok)
            SummonCalls.TakeEquipment(answer.equipment, told.Asked, answer.idempotent);
        return new()
        {
            Success = answer.ok,
            Error = answer.error,
            GrantedItemId = answer.grantedItemId,
            GrantedInstanceId = answer.grantedInstanceId,
            EquipmentPickupEventCount = answer.equipmentPickupEventCount,
            EquipmentPickupEventTarget = answer.equipmentPickupEventTarget,
        };
    }

    void TakeCounts(GachaRollResponse answer, int drawn)
    {
        toSure.Take(
            answer.equipmentPityCount,
            answer.equipmentPityTarget < 1 ? SummonCalls.Odds.sureAfter : answer.equipmentPityTarget
        );
        toChoice.Take(answer.equipmentPickupEventCount, answer.equipmentPickupEventTarget);
        int paid = answer.equipmentPaidRollLifetimeCount,
            known = Save.Server.equipmentPaidRollLifetimeCount;
        // An answer may leave the number out. Then these draws are added to what is known.
        if (paid < 1 && known > 0)
            paid = known + drawn;
        // With 120 known and 10 drawn, a missing number becomes 130. With nothing known either it
        // stays 0, and nothing is written. It isn't saved here, because Draw asks for a save once
        // the equipment is in as well.
        if (paid > 0)
            Save.ApplyEquipmentPaidRollLifetimeCountServerCache(paid, save: false);
        foreach (EquipmentDrawPassProgressFb pass in answer.equipmentDrawPassProgress)
            if (pass.passId.Length > 0)
                PassService.ApplyEquipmentDrawPassProgressFromServer(pass.passId, pass.baseline, pass.drawCount);
        PassService.InvalidateCachesForEquipmentDrawProgress();
    }
}
