using Engine;

/// <summary>
/// Shows how far a stone is from the next rarity, and lifts it there. The player sees the new stone at once, and the
/// old one again if the server refuses.
/// </summary>
public sealed class StoneRise : Component
{
    const string NotYet = "아직 승급할 수 없습니다.",
        NoNewLine = "승급 옵션 생성에 실패했습니다.",
        NotRisen = "승급에 실패했습니다.",
        NotRisenThere = "승급 서버 반영에 실패했습니다.",
        NotRisenFor = "승급 실패: {0}";

    public required StoneProgress progress;
    public required SceneObject rise,
        risesNot;
    public required Button upgradeButton;
    public required Image from,
        to;

    static StoneManager Stones => StoneManager.Instance;

    public bool IsUnderWay { get; private set; }

    /// <param name="rolls">Includes a roll that is still being paid.</param>
    public void Show(StoneInstance stone, int rolls, bool isPressable)
    {
        int threshold = StonePromoteProgress.GetRerollThreshold(stone.CurrentRarity);
        (rise.IsOn, risesNot.IsOn) = (threshold > 0, threshold == 0);
        progress.Object.IsOn = StonePromoteProgress.ShouldShowPromoteProgressSlider(stone, rolls);
        progress.Set(rolls, threshold, glides: true);
        upgradeButton.Object.IsOn = StonePromoteProgress.IsPromoteReady(stone, rolls);
        upgradeButton.isPressable = isPressable;
        from.picture = PictureOf(stone.CurrentRarity);
        if (StonePromoteProgress.TryGetNextRarity(stone.CurrentRarity, out ItemRarity next))
            to.picture = PictureOf(next);
    }

    /// <param name="forgetRoll">
    /// Gives up a roll that waits for the player's choice. False when the disk refuses.
    /// </param>
    /// <param name="close">Closes the screen, since the table shows the result.</param>
    public async Task Begin(StoneInstance stone, Func<bool> forgetRoll, Action close)
    {
        if (!StonePromoteProgress.IsPromoteReady(stone))
            SystemMessages.Refuse(NotYet);
        else if (!Stones.TryBuildPromoteNewOption(stone, out StoneSubOption line))
            SystemMessages.Refuse(NoNewLine);
        else if (!forgetRoll())
            SystemMessages.Refuse(SystemMessages.Unreachable);
        else if (!Stones.TryApplyPromoteOptimistic(stone.InstanceID, line, out StonePromoteSnapshot? before))
            SystemMessages.Refuse(NotRisen);
        else
        {
            IsUnderWay = true;
            close();
            try
            {
                await Ask(stone.InstanceID, line, before);
            }
            finally
            {
                IsUnderWay = false;
            }
        }
    }

    static async Task Ask(string id, StoneSubOption line, StonePromoteSnapshot? before)
    {
        StoneUI table = Popups.Get<StoneUI>();
        Stones.TryGetByInstanceId(id, out StoneInstance? risen);
        table.OpenUpgradeResultUI(risen!); // It has just been lifted.
        string? reason = null;
        if (await Stones.PromoteAsync(id, line, told => reason = told))
            return;
        Stones.RestorePromoteLocal(id, before);
        table.CloseUpgradeResultUI();
        // The server's reason may have signs in it that the text would take for markup.
        if (reason is null)
            SystemMessages.Refuse(NotRisenThere);
        else
            SystemMessages.Refuse(Game.Of<Texts>().Format(NotRisenFor, reason.Replace('<', '‹')));
        await Stones.SyncFromServerAsync(markNewInventoryPin: false);
    }

    static Picture PictureOf(ItemRarity rarity) =>
        StoneManager.ResolveStoneItem(StonePromoteProgress.GetItemIdForRarity(rarity))!.itemIcon; // Each has a stone.
}
