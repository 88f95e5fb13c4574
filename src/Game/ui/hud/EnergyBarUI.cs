using Engine;

/// <summary>
/// A hero's energy as a row of icons. The last one is as opaque as it is full. No screen of this game has such a row;
/// it is there for others who build on it.
/// </summary>
public sealed class EnergyBarUI : Component
{
    public List<Image> icons = [];
    public float energyPerIcon = 10;

    const float FadeSeconds = 0.3f;

    Ref<Player> _targetPlayer;

    public void Initialize(Player player)
    {
        _targetPlayer = player;
        UpdateUI();
    }

    public void UpdateUI()
    {
        if (energyPerIcon <= 0 || _targetPlayer.Now?.AttributeSystem is not { } stats)
            return;
        float full = stats.GetCalculateStat(StatType.Energy) / energyPerIcon;
        for (int i = 0; i < icons.Count; i++)
        {
            Image icon = icons[i];
            icon.Object.IsOn = full > i;
            Game.Tweens.Kill(icon);
            if (full > i)
                Game.Tweens.ValueTo(
                    icon,
                    () => icon.tint.A,
                    alpha => icon.tint = icon.tint.WithAlpha(alpha),
                    Math.Min(1, full - i),
                    FadeSeconds
                );
        }
    }

    protected override void Enabled()
    {
        EventManager.Instance.OnStatsRecalculated += UpdateUI;
        UpdateUI();
    }

    protected override void Disabled() => EventManager.Instance.OnStatsRecalculated -= UpdateUI;
}
