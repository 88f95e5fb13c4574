using Audio.SFX;
using Engine;

/// <summary>
/// Shows a stone's lines beside those of a new roll, and the player takes one or the other. After a lost answer or a
/// killed game the stone shows the same roll again, and it is paid only once: see <see cref="RollJournal"/>.
/// </summary>
public sealed class StoneRerollPopupUI : PopupUI
{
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

    /// <summary>Null when the screen is opened without a stone, as when a developer looks at it alone.</summary>
    RefiningVisit? _visit;

    static StoneManager Stones => StoneManager.Instance;

    public StoneInstance? MainStone => _visit?.Stone;

    public void OpenPopup(StoneInstance mainStone)
    {
        if (IsOpen)
            return;
        InitializeIfNeeded();
        OpenWith(() => Begin(mainStone));
    }

    protected override void Created()
    {
        base.Created();
        // Each button is locked while its press can do nothing: see ShowState.
        refineButton.Authored += () => Refine().Watch("refining a stone");
        selectBeforeButton.Authored += Keep;
        selectAfterButton.Authored += () => Take().Watch("taking new lines");
        rise.upgradeButton.Authored += () => Promote().Watch("lifting a stone");
    }

    protected override void Enabled()
    {
        base.Enabled();
        ItemManager.Instance.OnItemCountChanged += CountShards;
    }

    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= CountShards;
        base.Disabled();
    }

    protected override void Shown()
    {
        if (_visit is { } visit)
            Resume(visit).Watch("taking up a roll");
    }

    protected override void Dismissed() => _visit?.End();

    void Begin(StoneInstance mainStone)
    {
        _visit?.End();
        _visit = new(mainStone);
        ShowStone(_visit);
        Restore(_visit);
    }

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

    /// <summary>Shows the lines of the roll that waits for the player's choice, if there is one.</summary>
    /// <param name="isNew">The roll hasn't been seen yet, so its lines appear one after the other.</param>
    void ShowCandidate(RefiningVisit visit, bool isNew = false)
    {
        // A roll that is being taken is already shown as the stone's own lines.
        PendingReroll? roll = visit is { IsBusy: true, Journal.Pending.phase: RerollPhase.Taking }
            ? null
            : visit.Journal.Pending;
        selectBeforeButton.Object.IsOn = selectAfterButton.Object.IsOn = roll is not null;
        rolled.Show(visit.Stone, roll, isNew);
    }

    /// <summary>Shows the price, the shards, and which buttons can be pressed.</summary>
    void ShowState()
    {
        if (_visit is not { } visit)
            return;
        RollJournal journal = visit.Journal;
        bool isFree = !visit.IsBusy && !rise.IsUnderWay,
            isSettled = journal is { IsRead: true, IsUnresolved: false };
        bool[] locks = ReadLocks();
        int cost = visit.CostOf(locks);
        string? problem = isSettled ? visit.ProblemOf(locks) : null;
        if (journal.IsUnresolved && isFree)
            costText.Show("stone.again");
        else
            costText.Show("stone.refine", cost < 1 ? "-" : cost);
        ownedText.AnimateTo(visit.ShardsLeft ?? RefiningVisit.Owned);
        refineButton.isPressable = isFree && problem is null;
        reasonText.WriteBy(() => isFree && problem is not null ? Game.Of<Texts>().Get(problem) : "");
        selectBeforeButton.isPressable = selectAfterButton.isPressable =
            isFree && journal.Pending is { phase: RerollPhase.Paid };
        rise.Show(
            visit.Stone,
            // The roll that is being paid counts already.
            visit.Stone.RerollCount + (visit.ShardsLeft is null ? 0 : 1),
            isPressable: isFree && isSettled
        );
    }

    void CountShards(ItemIDType item, int count)
    {
        if (item == ItemIDType.StoneShard)
            ShowState();
    }

    bool[] ReadLocks() => [.. beforeRows.Select(static row => row.IsOptionLocked)];

    void StoreLocks()
    {
        ShowState();
        Stones.SetOptionLocks(MainStone, ReadLocks());
    }

    /// <summary>Takes up the roll that the journal keeps. A failed read is tried again with the next press.</summary>
    bool Restore(RefiningVisit visit)
    {
        bool isRead = visit.Journal.TryRead(static () =>
            Stones.SyncFromServerAsync(markNewInventoryPin: false).Watch("reading the stones")
        );
        ShowCandidate(visit);
        ShowState();
        return isRead;
    }

    async Task Refine()
    {
        if (_visit is not { } visit)
            return;
        bool wasRead = visit.Journal.IsRead;
        if (!wasRead && !Restore(visit))
            SystemMessages.Refuse(SystemMessages.Unreachable);
        else if (visit.Journal.IsUnresolved)
            await Resume(visit);
        // The player sees a paid roll that has just been found before he pays for another one.
        else if (wasRead || visit.Journal.Pending is null)
            await ShowPayment(visit, visit.Refine(ReadLocks(), ShowRolled));

        void ShowRolled()
        {
            Sfx.Play(SfxId.UI_EquipmentSlotEnforce);
            ShowCandidate(visit, isNew: true);
            ShowState();
            // The next roll throws these lines away.
            EarlyPresses.KeepFrom(refineButton);
        }
    }

    /// <summary>Asks the server again what became of a roll, with the same keys.</summary>
    async Task Resume(RefiningVisit visit)
    {
        if (visit is not { IsBusy: false, IsCurrent: true, Journal: { IsUnresolved: true, Pending: { } roll } })
            return;
        if (roll.phase == RerollPhase.Taking)
            await Take();
        else
            await ShowPayment(visit, visit.Recover(roll, ShowState));
    }

    async Task ShowPayment(RefiningVisit visit, Task<string?> payment)
    {
        try
        {
            string? problem = await payment;
            if (!visit.IsCurrent)
                return;
            if (problem is null)
                ShowStone(visit);
            else
                SystemMessages.Refuse(problem);
            // A roll that is still there isn't shown again, since its lines may just be appearing.
            if (visit.Journal.Pending is null)
                ShowCandidate(visit);
        }
        finally
        {
            ShowEnd(visit);
        }
    }

    /// <summary>The old lines stay. What the roll has cost is spent.</summary>
    void Keep()
    {
        if (_visit is not { } visit)
            return;
        if (!visit.Journal.TryKeep(null))
        {
            SystemMessages.Refuse(SystemMessages.Unreachable);
            return;
        }
        ShowCandidate(visit);
        ShowState();
    }

    async Task Take()
    {
        if (_visit is not { Journal.Pending: { } roll } visit)
            return;
        try
        {
            string? problem = await visit.Take(roll, ShowTaken);
            if (!visit.IsCurrent)
                return;
            if (problem is not null)
            {
                ShowStone(visit);
                SystemMessages.Refuse(problem);
            }
            ShowCandidate(visit);
        }
        finally
        {
            ShowEnd(visit);
        }

        void ShowTaken()
        {
            ShowStone(visit);
            ShowCandidate(visit);
            ShowState();
            for (int i = 0; i < beforeRows.Length; i++)
                if (beforeRows[i].HasOption && !RolledLines.IsKept(roll, i))
                    beforeRows[i].Fire.Burn(isRare: false);
        }
    }

    void ShowEnd(RefiningVisit visit)
    {
        if (visit.IsCurrent)
            ShowState();
    }

    async Task Promote()
    {
        if (_visit is not { Journal: var journal } visit)
            return;
        await rise.Begin(visit.Stone, forgetRoll: () => journal.Pending is null || journal.TryKeep(null), Close);
        // By now the player may look at the stone again, which was shown as risen until the server refused.
        if (_visit is not { IsCurrent: true } now)
            return;
        ShowStone(now);
        ShowState();
    }
}
