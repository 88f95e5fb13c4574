using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// What a stone has beside what it may have. Each roll is in the journal before it is paid, and before it is taken; so
/// whatever happens, the same stone shows the same lines again and pays once.
/// </summary>
public sealed class StoneRerollPopupUI : PopupUI
{
    const float MessageSeconds = 2.5f,
        LineSeconds = 0.08f;
    const string NoLine = "network_check",
        NothingToRoll = "리롤할 슬롯이 없습니다.",
        TooManyLocks = "현재 잠금 수로는 세공할 수 없습니다.",
        TooFewShards = "스톤 조각이 부족합니다.",
        NotRolled = "세공에 실패했습니다.",
        NotPaid = "세공 비용 차감에 실패했습니다.",
        NotTaken = "세공 확정에 실패했습니다.",
        NotYet = "아직 승급할 수 없습니다.",
        NoNewLine = "승급 옵션 생성에 실패했습니다.",
        NotRisen = "승급에 실패했습니다.",
        NotRisenThere = "승급 서버 반영에 실패했습니다.",
        NotRisenFor = "승급 실패: {0}";

    public required LargeStone stone;
    public required Text nameText,
        costText,
        reasonText;
    public required AnimatedCurrencyDisplay ownedText;
    public required StoneSubOptionRowUI[] beforeRows,
        afterRows;
    public required Button selectBeforeButton,
        selectAfterButton,
        refineButton,
        upgradeButton;

    /// <summary>Nothing was rolled yet.</summary>
    public required SceneObject afterCover,
        afterGlow;

    /// <summary>Nobody is advised to take what is worse.</summary>
    public required SceneObject afterGold;
    public required ToolSparks refineFx;
    public required StoneProgress progress;
    public required SceneObject progressGroup,
        risesNot;
    public required Image from,
        to;
    public required SoundClip lineTone;

    /// <summary>How much higher it sounds, by the line's rarity.</summary>
    public required float[] linePitches;

    RefiningVisit? _visit;
    Routine? _reveal;
    bool _isPromoting;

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
        upgradeButton.Authored += () => Promote().Watch("lifting a stone");
    }

    protected override void Enabled()
    {
        base.Enabled();
        ItemManager.Instance.OnItemCountChanged += CountShards;
        // All screens were hidden for a while.
        if (_visit is { IsCurrent: false } before)
            Begin(before.Stone);
    }

    protected override void Disabled()
    {
        ItemManager.Instance.OnItemCountChanged -= CountShards;
        _visit?.End();
        _reveal?.Stop();
        base.Disabled();
    }

    void Begin(StoneInstance mainStone)
    {
        _visit?.End();
        _visit = new(mainStone);
        ShowStone(_visit);
        Restore(_visit);
    }

    // What is seen.

    void ShowStone(RefiningVisit visit)
    {
        if (Stones.TryGetByInstanceId(visit.Stone.InstanceID, out StoneInstance? now) && now is not null)
            visit.Stone = now;
        StoneInstance shown = visit.Stone;
        stone.Show(shown.CurrentRarity);
        nameText.WriteBy(() => StoneWords.Of(shown.Data));
        for (int i = 0; i < beforeRows.Length; i++)
        {
            // Only a player's lock is told to the server, not what is filled in.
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

    /// <param name="isNew">Its lines burn themselves in, one after the other.</param>
    void ShowCandidate(RefiningVisit visit, bool isNew = false)
    {
        _reveal?.Stop();
        // What is being taken is seen on the other side.
        PendingReroll? roll = visit is { IsBusy: true, Pending.phase: PendingReroll.Taking } ? null : visit.Pending;
        (afterCover.IsOn, afterGlow.IsOn) = (roll is null, roll is not null);
        afterGold.IsOn = roll is not null && Grades(roll.options) >= Grades(visit.Stone.SubOptions);
        selectBeforeButton.Object.IsOn = selectAfterButton.Object.IsOn = roll is not null;
        for (int i = 0; i < afterRows.Length; i++)
        {
            if (!(i < roll?.options.Count))
            {
                if (roll is null)
                    afterRows[i].BindHidden();
                else
                    afterRows[i].BindLocked();
                continue;
            }
            afterRows[i].BindFilled(roll.options[i], enableOptionLock: false);
            afterRows[i].SetCoverVisible(IsKept(roll, i));
            if (isNew && !IsKept(roll, i))
                afterRows[i].fire?.Hide();
            else if (!IsKept(roll, i) && IsRare(visit.Stone, roll.options[i]))
                afterRows[i].fire?.Burn(isRare: true);
        }
        if (isNew && roll is not null)
            _reveal = Run(Co_Reveal(visit.Stone, roll));
    }

    IEnumerator Co_Reveal(StoneInstance rolled, PendingReroll roll)
    {
        refineFx.Fly();
        for (int i = 0; i < roll.options.Count && i < afterRows.Length; i++)
        {
            if (IsKept(roll, i))
                continue;
            yield return Wait.RealSeconds(LineSeconds);
            afterRows[i].fire?.Burn(IsRare(rolled, roll.options[i]));
            Sfx.PlayClipAt(
                lineTone,
                default,
                pitch: linePitches[Math.Clamp((int)roll.options[i].optionRarity, 0, linePitches.Length - 1)]
            );
        }
    }

    static int Grades(IEnumerable<StoneSubOption> lines) => lines.Sum(static line => (int)line.optionRarity);

    static bool IsKept(PendingReroll roll, int line) => line < roll.locks.Count && roll.locks[line];

    /// <summary>As good as this stone can roll, or nearly.</summary>
    static bool IsRare(StoneInstance rolled, StoneSubOption line) =>
        line.optionRarity >= ItemRarity.Rare
        && (line.optionRarity >= rolled.CurrentRarity || line.optionRarity >= ItemRarity.Legend);

    /// <summary>What it costs, what is there, and what can be pressed.</summary>
    void ShowState()
    {
        if (_visit is not { } visit)
            return;
        StoneInstance shown = visit.Stone;
        bool isFree = !visit.IsBusy && !_isPromoting;
        string? problem = visit is { IsRead: true, IsUnresolved: false } ? ProblemOf(visit, out _) : null;
        int cost = StoneRerollCostTable.GetCost(shown.CurrentRarity, Locks.Count(static isLocked => isLocked));
        if (visit.IsUnresolved && isFree)
            costText.Show("stone.again");
        else
            costText.Show("stone.refine", cost < 1 ? "-" : cost);
        ownedText.AnimateTo(visit.ShardsLeft ?? Owned);
        refineButton.isPressable = isFree && problem is null;
        reasonText.WriteBy(() => isFree && problem is not null ? Read(problem) : "");
        selectBeforeButton.isPressable = selectAfterButton.isPressable =
            isFree && visit.Pending is { phase: PendingReroll.Paid };

        int rolls = shown.RerollCount + (visit.ShardsLeft is null ? 0 : 1),
            threshold = StonePromoteProgress.GetRerollThreshold(shown.CurrentRarity);
        bool isReady = StonePromoteProgress.IsPromoteReady(shown, rolls);
        (progressGroup.IsOn, risesNot.IsOn) = (threshold > 0, threshold == 0);
        progress.Object.IsOn = StonePromoteProgress.ShouldShowPromoteProgressSlider(shown, rolls);
        progress.Set(rolls, threshold, isSeen: true);
        upgradeButton.Object.IsOn = isReady;
        upgradeButton.isPressable = isFree && visit is { IsRead: true, IsUnresolved: false };
        from.picture = StoneManager
            .ResolveStoneItem(StonePromoteProgress.GetItemIdForRarity(shown.CurrentRarity))
            ?.itemIcon;
        if (StonePromoteProgress.TryGetNextRarity(shown.CurrentRarity, out ItemRarity next))
            to.picture = StoneManager.ResolveStoneItem(StonePromoteProgress.GetItemIdForRarity(next))?.itemIcon;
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

    /// <summary>Why there is nothing to refine now; null when there is.</summary>
    string? ProblemOf(RefiningVisit visit, out int cost)
    {
        cost = 0;
        return !beforeRows.Any(static row => row is { HasOption: true, IsOptionLocked: false }) ? NothingToRoll
            : !StoneRerollCostTable.TryGetCost(
                visit.Stone.CurrentRarity,
                Locks.Count(static isLocked => isLocked),
                out cost
            )
                ? TooManyLocks
            : Owned < cost ? TooFewShards
            : null;
    }

    // Refining.

    /// <summary>What the journal keeps of this stone. A failed read is tried again with the next press.</summary>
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
        if (_visit is not { IsBusy: false } visit || _isPromoting)
            return;
        if (!visit.IsRead)
        {
            if (!Restore(visit))
                Tell(NoLine);
            if (visit is { IsRead: false } or { Pending.phase: PendingReroll.Paid })
                return;
        }
        if (visit.IsUnresolved)
        {
            await Resume(visit);
            return;
        }
        if (ProblemOf(visit, out int cost) is { } problem)
        {
            Tell(problem);
            return;
        }
        bool[] locks = Locks;
        if (
            !Stones.TryBuildRerollPreview(visit.Stone, locks, out List<StoneSubOption>? rolled)
            || rolled is not { Count: > 0 }
        )
        {
            Tell(NotRolled);
            return;
        }
        PendingReroll roll = new()
        {
            instanceId = visit.Stone.InstanceID,
            chargeKey = Guid.NewGuid().ToString("N"),
            applyKey = Guid.NewGuid().ToString("N"),
            options = rolled,
            locks = [.. locks],
            rerollCountBefore = visit.Stone.RerollCount,
            rarityBefore = visit.Stone.CurrentRarity,
        };
        if (!visit.TryKeep(roll))
        {
            Tell(NoLine);
            return;
        }
        Sfx.Play(SfxId.UI_EquipmentSlotEnforce);
        visit.ShardsLeft = Owned - cost;
        ShowCandidate(visit, isNew: true);
        await Pay(visit, NotPaid, () =>
            Stones.RerollChargeAsync(roll.instanceId, CountLocks(roll), roll.chargeKey, () => visit.IsCurrent)
        );
    }

    /// <summary>Asks the server again what became of a roll, with the same keys.</summary>
    async Task Resume(RefiningVisit visit)
    {
        if (visit is not { IsBusy: false, IsCurrent: true, IsUnresolved: true, Pending: { } roll })
            return;
        if (roll.phase == PendingReroll.Taking)
            await Take();
        else
            await Pay(visit, NoLine, () =>
                Stones.RecoverRerollChargeAsync(
                    roll.instanceId,
                    CountLocks(roll),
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
            if (paid >= 0 && visit.TryMoveTo(PendingReroll.Paid))
                ShowStone(visit);
            else
            {
                // Refused for good, it was never rolled. Without an answer it stays, and the same press takes it up
                // again.
                if (paid == StoneRerolls.Refused && visit.TryKeep(null))
                    ShowCandidate(visit);
                Tell(paid < 0 ? problem : NoLine);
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
            Tell(NoLine);
            return;
        }
        ShowCandidate(visit);
        ShowState();
    }

    async Task Take()
    {
        if (
            _visit is not { IsBusy: false, IsCurrent: true, Pending: { phase: not PendingReroll.Paying } roll } visit
            || _isPromoting
        )
            return;
        if (!visit.TryMoveTo(PendingReroll.Taking))
        {
            Tell(NoLine);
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
            // Nobody was asked yet, so he may still choose.
            visit.TryMoveTo(PendingReroll.Paid);
            Tell(NotTaken);
            ShowState();
            return;
        }
        visit.IsBusy = true;
        ShowStone(visit);
        ShowCandidate(visit);
        ShowState();
        for (int i = 0; i < beforeRows.Length; i++)
            if (beforeRows[i].HasOption && !IsKept(roll, i))
                beforeRows[i].fire?.Burn(isRare: false);
        try
        {
            bool isRefused = false,
                isTaken =
                    await Stones.RerollApplyAsync(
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
            if (isRefused && !isTaken)
                visit.TryMoveTo(PendingReroll.Paid);
            if (!isTaken || !visit.TryKeep(null))
                Tell(NoLine);
            visit.IsBusy = false;
            if (!isTaken)
                ShowStone(visit);
            ShowCandidate(visit);
        }
        finally
        {
            EndQuestion(visit);
        }
    }

    void EndQuestion(RefiningVisit visit)
    {
        if (!visit.IsCurrent)
            return;
        (visit.IsBusy, visit.ShardsLeft) = (false, null);
        ShowState();
    }

    static int CountLocks(PendingReroll roll) => roll.locks.Count(static isLocked => isLocked);

    // Rising.

    async Task Promote()
    {
        if (_visit is not { IsBusy: false, IsRead: true, IsUnresolved: false } visit || _isPromoting)
            return;
        string id = visit.Stone.InstanceID;
        if (!StonePromoteProgress.IsPromoteReady(visit.Stone))
            Tell(NotYet);
        else if (!Stones.TryBuildPromoteNewOption(visit.Stone, out StoneSubOption line))
            Tell(NoNewLine);
        else if (visit.Pending is not null && !visit.TryKeep(null))
            Tell(NoLine);
        else if (!Stones.TryApplyPromoteOptimistic(id, line, out StonePromoteSnapshot? before))
            Tell(NotRisen);
        else
        {
            _isPromoting = true;
            try
            {
                await Promote(Stones, id, line, before);
            }
            finally
            {
                _isPromoting = false;
                ShowState();
            }
        }
    }

    async Task Promote(StoneManager stones, string id, StoneSubOption line, StonePromoteSnapshot? before)
    {
        StoneUI table = Popups.Get<StoneUI>();
        Close();
        if (stones.TryGetByInstanceId(id, out StoneInstance? risen) && risen is not null)
            table.OpenUpgradeResultUI(risen);
        string? reason = null;
        if (await stones.PromoteAsync(id, line, told => reason = told))
            return;
        stones.RestorePromoteLocal(id, before);
        table.CloseUpgradeResultUI();
        // The server's words are read as they are.
        if (string.IsNullOrEmpty(reason))
            Tell(NotRisenThere);
        else
            Say(Game.Of<Texts>().Format(NotRisenFor, reason.Replace('<', '(').Replace('>', ')')));
        await stones.SyncFromServerAsync(markNewInventoryPin: false);
    }

    static string Read(string message) => Game.Of<Texts>().Get(message);

    static void Tell(string message) => Say(Read(message));

    static void Say(string words) => PopupCanvasManager.Instance.ShowSystemMessageType2(words, MessageSeconds);
}
