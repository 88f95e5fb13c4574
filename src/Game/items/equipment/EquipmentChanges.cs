using Audio.SFX;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.IAP;
using static EquipmentService;

/// <summary>
/// Changes the account's pieces. What is worn and protected shows at once; all else waits for the server.
/// </summary>
public sealed class EquipmentChanges(EquipmentBag bag, EquipmentSlots slots)
{
    /// <summary>How long the player waits for the answer to an older merge before he is told of the line.</summary>
    const double PatienceSeconds = 3;

    /// <summary>Whether the server hasn't decided yet about a merge.</summary>
    static bool IsMerging => UntoldEquipment.Now is { Merging.Count: > 0 };

    /// <summary>Reads the server's pieces and slots after the sign-in.</summary>
    public async Task Sync()
    {
        Task<EquipmentValidationResultDto?> worn = ValidateEquippedLoadoutAsync();
        Task levels = slots.Ensure();
        // Shown at once: by the time that the levels are told, some of these pieces may have been merged.
        List<EquipmentEntryDto>? told = (await worn)?.equipment ?? await GetEquipmentAsync(forceRefresh: false);
        if (told is not null)
            bag.Replace(told);
        await levels;
        await (UntoldEquipment.Now?.SendAll() ?? Task.CompletedTask);
    }

    /// <summary>Does nothing for a piece that isn't in the bag.</summary>
    public void Wear(EquipmentInstance? piece)
    {
        if (piece is null || !bag.Unworn.Contains(piece) || !TryNote(piece, unequip: false))
            return;
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        bag.Wear(piece, piece.Data.equipmentType);
        Sfx.Play(SfxId.UI_Equipment_Equip);
        bag.Tell();
        PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        SendWorn();
        RetentionTelemetry.OnGrowthChanged();
    }

    public void TakeOff(EquipmentType slot)
    {
        if (!bag.Worn.TryGetValue(slot, out EquipmentInstance? piece) || !TryNote(piece, unequip: true))
            return;
        bag.TakeOff(piece);
        bag.Tell();
        SendWorn();
        RetentionTelemetry.OnGrowthChanged();
    }

    /// <summary>Tells the server what was put on and taken off, as far as it doesn't know that yet.</summary>
    public void SendWorn() => UntoldEquipment.Now?.SendAll().Watch("sending what is worn");

    public async Task<bool> Merge(List<string>? used, int newItemId, ItemRarity rarity, string mainId)
    {
        await SettleForMerge();
        return used?.Exists(id => id != mainId && IsProtected(id)) == false
            && await Merge(used, () => MergeEquipmentAsync(used, newItemId, (int)rarity, mainId));
    }

    public async Task<bool> Merge(List<MergeEquipmentBatchEntryDto>? merges)
    {
        await SettleForMerge();
        return merges?.FindAll(merge => !merge.InstanceIdsToRemove.Exists(IsProtected)) is { Count: > 0 } allowed
            && await Merge([.. allowed.SelectMany(static merge => merge.InstanceIdsToRemove)], () =>
                MergeEquipmentBatchAsync(allowed)
            );
    }

    /// <summary>Shows the new mark at once. Returns false while another such change is on its way.</summary>
    public Task<bool> Protect(EquipmentInstance? piece, bool isProtected)
    {
        if (bag.Find(piece?.InstanceID) is not { InstanceID: var id } own || !bag.Unconfirmed.IsEmpty)
            return Task.FromResult(false);
        if (own.IsProtected == isProtected)
            return Task.FromResult(true);
        Task<bool> saving = bag.Unconfirmed.Send(
            () => bag.Find(id)?.SetProtected(isProtected),
            refused => SetProtectedAsync(id, isProtected, refused)
        );
        bag.Tell();
        return saving;
    }

    public async Task<bool> Raise(EquipmentType slot, int delta, int? combatPowerBefore)
    {
        int? powerBefore = combatPowerBefore;
        if (powerBefore is null && CombatPowerSnapshots.TryRoundActiveCombatPower(out int power))
            powerBefore = power;
        await PurseCalls.TellEarned("Grindstone");
        UpgradeEquipmentSlotResultDto? raised = await slots.Raise(slot, delta);
        if (raised is null)
        {
            SystemMessages.Refuse("equip_slot_upgrade_failed");
            return false;
        }
        LimitedPackageCampService.NotifyEquipmentWorkSucceeded();
        if (powerBefore is { } before)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(before);
        return true;
    }

    /// <summary>
    /// Writes on the disk what the server has to hear. False when the disk refuses. Then nothing may change, or a kill
    /// would take off again what the player has seen the hero wear. False also for a piece that may be merged already,
    /// since it would vanish from the hero.
    /// </summary>
    static bool TryNote(EquipmentInstance piece, bool unequip)
    {
        if (UntoldEquipment.Now?.Merging.Contains(piece.InstanceID) == true)
        {
            FinishMerge().Watch("merging equipment");
            return false;
        }
        var slot = $"{piece.Data.equipmentType}";
        RtOp? op = RetentionTelemetry.BeginAction(unequip ? RtAction.Unequip : RtAction.Equip, slot.ToLowerInvariant());
        if (UntoldEquipment.Now?.TryWear(piece.InstanceID, slot, unequip) == true)
        {
            RetentionTelemetry.ReportAction(op, RtActionPhase.LocalApplied, "applied", null, RtAuthority.LocalPending);
            return true;
        }
        // Without an account, nothing can be told before the line is back.
        if (UntoldEquipment.Now is null)
            SystemMessages.Refuse(SystemMessages.Unreachable);
        else
            Refusals.Tell(Payments.DiskRefusal.Code);
        RetentionTelemetry.ReportLocalBlocked(op, RtReason.NetworkError);
        return false;
    }

    bool IsProtected(string id) => bag.Find(id) is { IsProtected: true };

    /// <summary>Lets the server hear of all protected pieces, and of all that the player can pay with.</summary>
    async Task SettleForMerge()
    {
        await bag.Unconfirmed.Finish();
        await PurseCalls.TellEarned("PhantasmStone");
    }

    /// <summary>Merges pieces, and tells the player if that fails.</summary>
    async Task<bool> Merge(List<string> used, Func<Task<List<EquipmentEntryDto>?>> send)
    {
        if (
            UntoldEquipment.Now is { Merging: { Count: > 0 } older }
            // The same merge again gets the answer that was lost.
            && !older.SequenceEqual(used)
            // The older one may have used up some of the pieces. The player sees then what has come of them.
            && (!await FinishMerge() || used.Exists(id => bag.Find(id) is null))
        )
            return false;
        if (await send() is not null)
        {
            LimitedPackageCampService.NotifyEquipmentWorkSucceeded();
            return true;
        }
        // Without an answer it may have happened all the same.
        SystemMessages.Refuse(IsMerging ? SystemMessages.Unreachable : "equip_merge_failed");
        return false;
    }

    /// <summary>Asks again for a merge whose answer was lost. False while there is still none.</summary>
    static async Task<bool> FinishMerge()
    {
        Task asked = UntoldEquipment.Now?.SendAll() ?? Task.CompletedTask;
        asked.Watch("merging equipment");
        await Task.WhenAny(asked, Task.Delay(TimeSpan.FromSeconds(PatienceSeconds), Game.Current.Clock));
        if (!IsMerging)
            return true;
        SystemMessages.Refuse(SystemMessages.Unreachable);
        return false;
    }
}
