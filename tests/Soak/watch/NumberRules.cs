/*
 * Compares the numbers, bars and blessings on the screen with what the managers and the hero hold.
 * A rule returns null when both agree or there is nothing to compare, and otherwise a sentence
 * with the difference. Texts go through Differs: its number form formats the real value first, and
 * its string form cuts the coloured change off the shown text. No state is kept between calls, so
 * the rules can be asked in any order.
 */
using Engine;

/// <summary>What the player reads around a fight is what is so.</summary>
sealed class NumberRules
{
    static AttributeSystem? Stats => GameManager.Instance.ActivePlayer?.AttributeSystem;
    static bool IsFight => Whereabouts.IsInRun && GameManager.Instance.Mode is null;

    [Rule("the gold on the screen is the gold he has", 2)]
    public string? Gold(ItemDisplayUI things) => Differs(things.goldText, ItemManager.Instance.Gold);

    [Rule("the keys on the screen are those he has", 2)]
    public string? Keys(ItemDisplayUI things) => Differs(things.keyText, ItemManager.Instance.Keys);

    [Rule("the pickaxes on the screen are those he has", 2)]
    public string? Pickaxes(ItemDisplayUI things) => Differs(things.pickaxeText, ItemManager.Instance.Pickaxes);

    /// <summary>
    /// The text is looked up on the object that holds the value, and a hidden one isn't compared.
    /// </summary>
    [Rule("the gems on the screen are those he has", 2)]
    public string? Gems(StarGemCount gems) =>
        gems.value.Object.Get<Text>() is { IsActive: true } text
            ? Differs(text, ItemManager.Instance.GetItemCount(ItemIDType.StarGem))
            : null;

    /// <summary>
    /// The cast drops any fraction, so 12.9 points have to read as 12.
    /// </summary>
    [Rule("the karma on the screen is the karma he has", 2)]
    public string? Karma(KarmaGaugeUIController karma) =>
        Differs(karma.gradeText, (int)KarmaManager.Instance.CurrentKarmaPoints);

    /// <summary>
    /// Half a point of difference is allowed: 99.6 passes for 100, but 99 is reported.
    /// </summary>
    [Rule("the life bar shows his life", 1)]
    public string? Life(HealthShieldBarUI bar) =>
        GameManager.Instance.ActivePlayer is { } hero && Math.Abs(bar.hpSlider.value - hero.CurrentHp) > 0.5
            ? $"It shows {bar.hpSlider.value} of {hero.CurrentHp}"
            : null;

    /// <summary>
    /// The chain stops at the first text that differs, so one call names one stat. The attack is
    /// rounded to a whole number before it is shortened, and a half goes to the even neighbour:
    /// 12.5 becomes 12.
    /// </summary>
    [Rule("the stats on the screen are the hero's", 2.5f)]
    public string? OwnStats(StatusDisplayUI shown) =>
        Stats is not { } stats
            ? null
            : Differs(shown.criticalRateText, StatusDisplayUI.Write(stats, StatType.CriticalRate))
                ?? Differs(shown.actionSpeedText, StatusDisplayUI.Write(stats, StatType.MoveSpeed))
                ?? Differs(shown.defenceRateText, StatusDisplayUI.Write(stats, StatType.DefenceRate))
                ?? Differs(
                    shown.attackText,
                    AnimatedCurrencyDisplay.FormatCompactNumber(
                        (int)Math.Round(stats.GetCalculateStat(StatType.Attack))
                    )
                );

    /// <summary>
    /// The stored floor counts from zero, so floor 0 of 10 has to read "1 / 10". Without a current
    /// room, or in one beside the floors, nothing is compared.
    /// </summary>
    [Rule("the floor on the screen is the one he is on", 2)]
    public string? Floor(FloorDisplayUI floor) =>
        IsFight && GameManager.Instance.CurrentRoom is { roomData.IsBesideFloors: false }
            ? Differs(
                floor.floorText,
                $"{SaveLoadDataManager.Instance.CurrentFloorInStage + 1} / "
                    + $"{StageManager.Instance.GetDisplayedTotalFloors()}"
            )
            : null;

    [Rule("a boss has a bar with his name and his life", 6)]
    public string? BossBar(EnemyBoss boss)
    {
        if (boss.IsDie || GameManager.Instance.CurrentRoomPhase != GameManager.RoomPhase.Active)
            return null;
        // A hidden or nameless bar is reported before its value is read. The value may be off by
        // 0.02: 0.51 passes for 0.50, and 0.53 doesn't.
        BossBar bar = FixedCanvasManager.Instance.bossBar;
        return !bar.IsActive || bar.bossName.Value == "" ? $"{boss.enemyType} has none"
            : Math.Abs(bar.life.value - boss.HealthSystem.HealthRatio) > 0.02
                ? $"It shows {bar.life.value} of {boss.HealthSystem.HealthRatio}"
            : null;
    }

    [Rule("the board on the screen holds the hero's blessings", 3)]
    public string? Board(BattlePanelController panel)
    {
        // The smaller view is only the fallback and may be hidden too, in which case the checks
        // below report nothing.
        BingoBoardView view = panel.mobileBingoBoardView_4X4_P1.IsActive
            ? panel.mobileBingoBoardView_4X4_P1
            : panel.mobileBingoBoardView_3X3_P1;
        BingoManager board = BingoManager.Instance;
        BlessInstance?[,] laid = board.GetCurrentBoardState();
        int owned = board.targetPlayerBlesses?.MyArtifacts.Count ?? 0;
        // The order matters. An open popup ends the check, then the counts are compared, then the
        // sizes, where Length counts all cells (16 for 4 by 4). Only after that are slots compared
        // one by one, because each index then has its place on the board.
        return !view.IsActive || UIManager.Instance.CurrentOpenPopup is not null ? null
            : owned != laid.Cast<BlessInstance?>().Count(static one => one is not null) ? $"He owns {owned}"
            : view.slots.Length != laid.Length ? $"It has {view.slots.Length} places of {laid.Length}"
            : view.slots.Where((slot, at) => slot.GetCurrentBless() != laid.At(at)).FirstOrDefault() is { } other
                ? $"{other.Object.Name} shows {other.GetCurrentBless()?.BaseData.Name}"
            : null;
    }

    static string? Differs(Text shown, int real) => Differs(shown, AnimatedCurrencyDisplay.FormatNumber(real));

    /// <summary>What a change adds in colours behind the number doesn't count.</summary>
    static string? Differs(Text shown, string real) =>
        shown.Value.Split("\u00a0<")[0] == real ? null : $"It says \"{shown.Value}\" instead of \"{real}\"";
}
