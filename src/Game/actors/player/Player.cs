using Engine;

/// <summary>
/// A hero. This file says who it is; steps, attacks, the charged skill, its bar, cues of health, death and what it
/// keeps through a run have files of their own. Each hero derives from it and changes what is virtual.
/// </summary>
public partial class Player : Character
{
    const float BaseActionSpeedMetaPercent = 0.05f;

    /// <summary>A step is half a round of its clip, so that the feet take turns.</summary>
    const float StepOfClip = 0.5f;

    public PlayerIndex playerIndex;
    public PlayerType playerType = PlayerType.Total;

    /// <summary>Ice doesn't carry the hero away.</summary>
    public bool walksOnIce;

    /// <summary>The hero's place in the catalog.</summary>
    public PlayerData? entry;

    /// <summary>The arrows that show the hero the way.</summary>
    public ExitDirectionGuide exitDirectionGuide = null!; // All heroes have it from hero-body.xml.

    public static object BaseActionSpeedMetaModifierSource { get; } = new();

    /// <summary>Turns presses into its actions.</summary>
    public PlayerController thisController => field ??= Object.Need<PlayerController>();
    public PlayerBlesses currentPlayerBlesses => field ??= Object.Need<PlayerBlesses>();

    /// <summary>Raised after each teleport.</summary>
    public event Action? OnTeleported;

    public override float StartShield =>
        base.StartShield + (CheatSettings.CheatShieldExtra50PctMaxHp ? HeroCheats.ShieldBonusOf(MaxHp) : 0);

    /// <summary>Heroes act a little faster than their records say.</summary>
    public static void ApplyBaseActionSpeedMetaModifier(AttributeSystem? stats)
    {
        stats?.RemoveAllModifiersFromSource(BaseActionSpeedMetaModifierSource);
        stats?.AddActionSpeedModifier(
            new(
                BaseActionSpeedMetaPercent,
                ModifierType.Percent,
                BaseActionSpeedMetaModifierSource,
                StatModifierLayer.Meta,
                includeInStatDisplay: false,
                includeInCombatPower: false
            )
        );
    }

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        moveClipLength *= StepOfClip;
        foreach (AttackData attack in ActionAttacks)
            AttackSystem.RegisterAttack(AttackType.Action, attack);
        return true;
    }

    public override void TeleportToGrid(Grid? newGrid)
    {
        base.TeleportToGrid(newGrid);
        OnTeleported?.Invoke();
    }

    // The texts come with places for the hero's own numbers.
    public virtual string GetPassiveDescription(string format) => format;

    public virtual string GetActiveDescription(string format) => format;

    public virtual string GetBreakthroughDescription(int level, string format) => format;

    /// <summary>Fills a description. A text that can't be filled is shown as it stands.</summary>
    /// <param name="values">
    /// In the order in which the texts count them. One that no text says keeps its place, because of those behind it.
    /// </param>
    protected static string Fill(string format, params object[] values) => Texts.FillOrKeep(format, values);

    /// <summary>A part as descriptions say it: 30 for 0.3.</summary>
    protected static float Percent(float part) => MathF.Round(part * 100);

    /// <summary>The damage of an attack as descriptions say it: in percent of the hero's attack.</summary>
    protected static float PercentOf(AttackData? attack) => MathF.Round((attack?.damageRate ?? 0) * 100, 2);

    protected override void Created()
    {
        if (isUIModel)
            return;
        base.Created();
        chargeReadyFx ??= Game.Of<Content>().Get<Template>("charge-ready");
    }
}
