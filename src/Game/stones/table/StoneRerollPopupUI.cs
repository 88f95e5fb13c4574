using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Shows a stone's lines beside those of a new roll, and the player chooses. The journal has each roll before it is
/// paid and before it is taken. So after any mishap the stone shows the same roll again, and it is paid only once.
/// </summary>
public sealed class StoneRerollPopupUI : PopupUI
{
    const string NothingToRoll = "리롤할 슬롯이 없습니다.",
        TooManyLocks = "현재 잠금 수로는 세공할 수 없습니다.",
        TooFewShards = "스톤 조각이 부족합니다.",
        NotRolled = "세공에 실패했습니다.",
        NotPaid = "세공 비용 차감에 실패했습니다.",
        NotTaken = "세공 확정에 실패했습니다.";

    public required LargeStone stone;
    public required Text nameText,
        costText,
        reasonText;
    public required AnimatedCurrencyDisplay ownedText;
    public required StoneSubOptionRowUI[] beforeRows;
    public required RolledLines rolled;
    public required StoneRise rise;
    public required Button selectBeforeButton,
        selectAfterButton,
        refineButton;

    RefiningVisit? _visit;

    static StoneManager Stones => StoneManager.Instance;
    static int Owned => ItemManager.Instance.GetItemCount(ItemIDType.StoneShard);

    public StoneInstance? MainStone => _visit?.Stone;

    public void OpenPopup(StoneInstance mainStone)
    {
        if (IsOpen)
            return;
        InitializeIfNeeded();
        Begin(mainStone);
        Open();
    }

    public override IEnumerator OpenSequence()
    {
        yield return base.OpenSequence();
        if (_visit is { } visit)
            Resume(visit).Watch("taking up a roll");
    }

    protected override void Created()
    {
        base.Created();
        refineButton.Authored += () => Refine().Watch("refining a stone");
        selectBeforeButton.Authored += Keep;
        selectAfterButton.Authored += () => Take().Watch("taking new lines");
        rise.upgradeButton.Authored += () => Promote().Watch("lifting a stone");
    }

    protected override void Enabled()
    {
        base.Enabled();
        ItemManager.Instance.OnItemCountChanged += CountShards;
        // All screens were hidden for a while, which has ended the visit.
        if (_visit is { IsCurrent: false } before)
            Begin(before.Stone);
    }

    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= CountShards;
        _visit?.End();
        base.Disabled();
    }

    void Begin(StoneInstance mainStone)
    {
        _visit?.End();
        _visit = new(mainStone);
        ShowStone(_visit);
        Restore(_visit);
    }

    // Showing.

    void ShowStone(RefiningVisit visit)
    {
        if (Stones.TryGetByInstanceId(visit.Stone.InstanceID, out StoneInstance? now))
            visit.Stone = now;
        StoneInstance shown = visit.Stone;
        stone.Show(shown.CurrentRarity);
        nameText.WriteBy(() => StoneWords.Of(shown.Data));
        for (int i = 0; i < beforeRows.Length; i++)
        {
            // The server is told only of locks that the player changes, not of those that are filled in here.
            beforeRows[i].OptionLockChanged -= StoreLocks;
            if (i < shown.SubOptions.Count)
            {
                beforeRows[i].BindFilled(shown.SubOptions[i], enableOptionLock: true);
                beforeRows[i].SetOptionLocked(shown.GetOptionLock(i));
            }
            else
                beforeRows[i].BindLocked();
            beforeRows[i].OptionLockChanged += StoreLocks;
        }
    }

    /// <param name="isNew">The roll is new, so its lines burn themselves in.</param>
    void ShowCandidate(RefiningVisit visit, bool isNew = false)
    {
        // A roll that is being taken is already shown as the stone's own lines.
        PendingReroll? roll = visit is { IsBusy: true, Pending.phase: RerollPhase.Taking } ? null : visit.Pending;
        selectBeforeButton.Object.IsOn = selectAfterButton.Object.IsOn = roll is not null;
        rolled.Show(visit.Stone, roll, isNew);
    }

    /// <summary>Shows the price, the shards, and which buttons can be pressed.</summary>
    void ShowState()
    {
        if (_visit is not { } visit)
            return;
        StoneInstance shown = visit.Stone;
        bool isFree = !visit.IsBusy && !rise.IsUnderWay;
        int cost = CostOf(shown);
        string? problem = visit is { IsRead: true, IsUnresolved: false } ? ProblemOf(cost) : null;
        if (visit.IsUnresolved && isFree)
            costText.Show("stone.again");
        else
            costText.Show("stone.refine", cost < 1 ? "-" : cost);
        ownedText.AnimateTo(visit.ShardsLeft ?? Owned);
        refineButton.isPressable = isFree && problem is null;
        reasonText.WriteBy(() => isFree && problem is not null ? Game.Of<Texts>().Get(problem) : "");
        selectBeforeButton.isPressable = selectAfterButton.isPressable =
            isFree && visit.Pending is { phase: RerollPhase.Paid };
        rise.Show(
            shown,
            // The roll that is being paid counts already.
            shown.RerollCount + (visit.ShardsLeft is null ? 0 : 1),
            isPressable: isFree && visit is { IsRead: true, IsUnresolved: false }
        );
    }

    void CountShards(ItemIDType item, int count)
    {
        if (item == ItemIDType.StoneShard)
            ShowState();
    }

    // Locks.

    bool[] Locks => [.. beforeRows.Select(static row => row.IsOptionLocked)];

    void StoreLocks()
    {
        ShowState();
        Stones.SetOptionLocks(MainStone, Locks);
    }

    /// <summary>The price of a roll; below 1 where so many locks aren't allowed.</summary>
    int CostOf(StoneInstance shown) =>
        StoneRerollCostTable.GetCost(shown.CurrentRarity, Locks.Count(static isLocked => isLocked));

    /// <summary>Why the stone can't be refined now; null when it can.</summary>
    string? ProblemOf(int cost)
    {
        if (!beforeRows.Any(static row => row is { HasOption: true, IsOptionLocked: false }))
            return NothingToRoll;
        if (cost < 1)
            return TooManyLocks;
        return Owned < cost ? TooFewShards : null;
    }

    // Refining.

    /// <summary>Takes up the roll that the journal keeps. A failed read is tried again with the next press.</summary>
    bool Restore(RefiningVisit visit)
    {
        bool isRead = visit.TryRead(static () =>
            Stones.SyncFromServerAsync(markNewInventoryPin: false).Watch("reading the stones")
        );
        ShowCandidate(visit);
        ShowState();
        return isRead;
    }

    async Task Refine()
    {
        if (_visit is not { IsBusy: false } visit || rise.IsUnderWay)
            return;
        if (!visit.IsRead)
        {
            if (!Restore(visit))
            {
                Tell(SystemMessages.Unreachable);
                return;
            }
            if (visit.Pending is { phase: RerollPhase.Paid })
                return;
        }
        if (visit.IsUnresolved)
        {
            await Resume(visit);
            return;
        }
        int cost = CostOf(visit.Stone);
        if (ProblemOf(cost) is { } problem)
        {
            Tell(problem);
            return;
        }
        if (visit.Roll(Locks) is not { } roll)
        {
            Tell(NotRolled);
            return;
        }
        if (!visit.TryKeep(roll))
        {
            Tell(SystemMessages.Unreachable);
            return;
        }
        Sfx.Play(SfxId.UI_EquipmentSlotEnforce);
        visit.ShardsLeft = Owned - cost;
        ShowCandidate(visit, isNew: true);
        await Pay(visit, NotPaid, () =>
            Stones.RerollChargeAsync(roll.instanceId, roll.CountLocks(), roll.chargeKey, () => visit.IsCurrent)
        );
    }

    /// <summary>Asks the server again what became of a roll, with the same keys.</summary>
    async Task Resume(RefiningVisit visit)
    {
        if (visit is not { IsBusy: false, IsCurrent: true, IsUnresolved: true, Pending: { } roll })
            return;
        if (roll.phase == RerollPhase.Taking)
            await Take();
        else
            await Pay(visit, SystemMessages.Unreachable, () =>
                Stones.RecoverRerollChargeAsync(
                    roll.instanceId,
                    roll.CountLocks(),
                    roll.chargeKey,
                    roll.rerollCountBefore,
                    roll.rarityBefore,
                    () => visit.IsCurrent
                )
            );
    }

    async Task Pay(RefiningVisit visit, string problem, Func<Task<int>> ask)
    {
        visit.IsBusy = true;
        ShowState();
        try
        {
            int paid = await ask();
            if (!visit.IsCurrent)
                return;
            if (paid >= 0 && visit.TryMoveTo(RerollPhase.Paid))
                ShowStone(visit);
            else
            {
                // A roll that was refused for good is forgotten. Without an answer the roll stays, and the next press
                // takes it up again.
                if (paid == StoneRerolls.Refused && visit.TryKeep(null))
                    ShowCandidate(visit);
                Tell(paid < 0 ? problem : SystemMessages.Unreachable);
            }
        }
        finally
        {
            EndQuestion(visit);
        }
    }

    /// <summary>The old lines stay. What the roll has cost is spent.</summary>
    void Keep()
    {
        if (_visit is not { IsBusy: false, IsUnresolved: false, Pending: not null } visit)
            return;
        if (!visit.TryKeep(null))
        {
            Tell(SystemMessages.Unreachable);
            return;
        }
        ShowCandidate(visit);
        ShowState();
    }

    async Task Take()
    {
        if (
            _visit is not { IsBusy: false, IsCurrent: true, Pending: { phase: not RerollPhase.Paying } roll } visit
            || rise.IsUnderWay
        )
            return;
        if (!visit.TryMoveTo(RerollPhase.Taking))
        {
            Tell(SystemMessages.Unreachable);
            return;
        }
        if (
            !Stones.TryReplaceSubOptionsOptimistic(
                roll.instanceId,
                [.. roll.options],
                out List<StoneSubOption>? previous
            )
        )
        {
            // The server wasn't asked yet, so the player may still choose.
            visit.TryMoveTo(RerollPhase.Paid);
            Tell(NotTaken);
            ShowState();
            return;
        }
        visit.IsBusy = true;
        ShowStone(visit);
        ShowCandidate(visit);
        ShowState();
        for (int i = 0; i < beforeRows.Length; i++)
            if (beforeRows[i].HasOption && !RolledLines.IsKept(roll, i))
                beforeRows[i].fire?.Burn(isRare: false);
        try
        {
            await Settle(visit, roll, previous);
        }
        finally
        {
            EndQuestion(visit);
        }
    }

    /// <summary>Tells the server of the taken lines. If it refuses, the player may choose again.</summary>
    async Task Settle(RefiningVisit visit, PendingReroll roll, List<StoneSubOption>? previous)
    {
        bool isRefused = false;
        bool isTaken = await Stones.RerollApplyAsync(
            roll.instanceId,
            [.. roll.locks],
            [.. roll.options],
            previous,
            roll.applyKey,
            _ => isRefused = true,
            () => visit.IsCurrent
        );
        if (!visit.IsCurrent)
            return;
        if (!isTaken)
        {
            if (isRefused)
                visit.TryMoveTo(RerollPhase.Paid);
            ShowStone(visit);
        }
        if (!isTaken || !visit.TryKeep(null))
            Tell(SystemMessages.Unreachable);
        visit.IsBusy = false;
        ShowCandidate(visit);
    }

    void EndQuestion(RefiningVisit visit)
    {
        if (!visit.IsCurrent)
            return;
        (visit.IsBusy, visit.ShardsLeft) = (false, null);
        ShowState();
    }

    async Task Promote()
    {
        if (_visit is not { IsBusy: false, IsRead: true, IsUnresolved: false } visit || rise.IsUnderWay)
            return;
        await rise.Begin(visit.Stone, forgetRoll: () => visit.Pending is null || visit.TryKeep(null), Close);
        // By now the player may look at the stone again, which was shown as risen until the server refused.
        if (_visit is not { IsCurrent: true } now)
            return;
        ShowStone(now);
        ShowState();
    }

    static void Tell(string message) =>
        PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
}
