using Engine;

/// <summary>
/// The five numbers that say how well the hero fights. A change is animated; the numbers of another hero are there at
/// once.
/// </summary>
public sealed class StatusDisplayUI : Component
{
    public required Text attackText,
        defenceRateText,
        criticalRateText,
        criticalDamageRateText,
        actionSpeedText;

    /// <summary>What each text shows for this hero; empty before his first values.</summary>
    readonly Dictionary<Text, int> _shown = [];

    Ref<Player> _targetPlayer;

    /// <summary>Shows the active hero when none is given.</summary>
    public void Initialize(Player? player) => Bind(player ?? GameManager.Instance.ActivePlayer);

    /// <summary>A whole percent.</summary>
    public static int ToDefenceRateDisplayPercent(float rawDefenceRate) => Whole(rawDefenceRate * 100);

    /// <summary>
    /// One of the hero's numbers, for other screens. There the attack is never shortened, or a small gain wouldn't be
    /// seen.
    /// </summary>
    public static string Write(AttributeSystem stats, StatType stat)
    {
        int value = ValueOf(stats, stat);
        return stat switch
        {
            StatType.CriticalRate or StatType.CriticalDamage => Tenths(value),
            StatType.DefenceRate or StatType.MoveSpeed or StatType.AttackSpeed => string.Create(
                Texts.Writing,
                $"{value}{Texts.Percent}"
            ),
            _ => string.Create(Texts.Writing, $"{value}"),
        };
    }

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnStatsRecalculated += Refresh;
        events.OnPlayerSpawned += Bind;
        events.OnPlayerDespawned += HeroLeft;
        Game.Of<Texts>().Changed += WriteAnew;
        Initialize(null);
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnStatsRecalculated -= Refresh;
        events.OnPlayerSpawned -= Bind;
        events.OnPlayerDespawned -= HeroLeft;
        Game.Of<Texts>().Changed -= WriteAnew;
    }

    /// <summary>Each language writes percents in its own way.</summary>
    void WriteAnew()
    {
        _shown.Clear();
        Refresh();
    }

    void HeroLeft(Player player)
    {
        if (_targetPlayer.Now != player)
            return;
        _targetPlayer = default;
        Initialize(null);
    }

    void Bind(Player? player)
    {
        if (player is null)
            return;
        Follow(player);
        Refresh();
    }

    void Follow(Player player)
    {
        if (_targetPlayer.Now != player)
            _shown.Clear();
        _targetPlayer = player;
    }

    void Refresh()
    {
        if (_targetPlayer.Now is null && GameManager.Instance.ActivePlayer is { } active)
            Follow(active);
        if (_targetPlayer.Now?.AttributeSystem is not { } stats)
            return;
        Show(attackText, ValueOf(stats, StatType.Attack), isCompact: true);
        Show(defenceRateText, ValueOf(stats, StatType.DefenceRate), Texts.Percent);
        Show(criticalRateText, ValueOf(stats, StatType.CriticalRate), write: Tenths);
        Show(criticalDamageRateText, ValueOf(stats, StatType.CriticalDamage), write: Tenths);
        Show(actionSpeedText, ValueOf(stats, StatType.MoveSpeed), Texts.Percent);
    }

    void Show(Text label, int value, string suffix = "", bool isCompact = false, Func<int, string>? write = null)
    {
        var display = AnimatedCurrencyDisplay.On(label);
        display.Suffix = suffix;
        display.UseCompactFormat = isCompact;
        display.CustomFormatter = write;
        if (!_shown.TryGetValue(label, out int before))
            display.SetValueInstant(value);
        else if (before != value)
            display.AnimateTo(value);
        _shown[label] = value;
    }

    /// <summary>Rates are in percent; those of critical hits in tenths of a percent.</summary>
    static int ValueOf(AttributeSystem stats, StatType stat) =>
        stat switch
        {
            StatType.DefenceRate => ToDefenceRateDisplayPercent(stats.GetCalculateStat(stat)),
            StatType.CriticalRate => Whole(stats.GetCalculateStat(stat) * 10),
            StatType.CriticalDamage => Whole(stats.GetCalculateStat(stat) * 1000),
            StatType.MoveSpeed or StatType.AttackSpeed => SpeedOf(stats, stat),
            _ => Whole(stats.GetCalculateStat(stat)),
        };

    /// <summary>In percent of the hero's own speed.</summary>
    static int SpeedOf(AttributeSystem stats, StatType speed) =>
        stats.GetBaseStat(speed) is > 0 and var own ? Whole(stats.GetStatDisplayValue(speed) / own * 100) : 100;

    static string Tenths(int value) => string.Create(Texts.Writing, $"{value / 10m:0.#}{Texts.Percent}");

    static int Whole(float value) => Math.Max(0, (int)Math.Round(value));
}
