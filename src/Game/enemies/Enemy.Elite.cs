using System.Numerics;
using Engine;

/// <summary>
/// Any enemy but a few can come as one of five elites. What each of them can do stands in the folder elites.
/// </summary>
public partial class Enemy
{
    const int EliteVariantRollCount = 5;

    EliteRule? _elite;
    Vector2 _usualScale = Vector2.One;

    public bool IsElite => _elite is not null;
    public EliteVariantType EliteVariant => _elite?.Variant ?? EliteVariantType.None;

    /// <summary>The commander that shields it.</summary>
    internal CommanderElite? Commander { get; set; }

    public static double GetEliteSpawnChance(Room? room)
    {
        if (
            KarmaManager.Instance.ShouldForceEliteSpawn(
                room?.floor ?? SaveLoadDataManager.Instance.Progress.currentFloorInStage
            )
        )
            return 1;
        return StageManager.Instance.GetFloorDepthEliteSpawnChance();
    }

    /// <param name="rng">Left out, nothing repeats the roll.</param>
    public void ActivateElite(IChance? rng = null) =>
        BecomeElite(EliteVariantType.Giant + (rng ?? Game.Of<IChance>()).Next(0, EliteVariantRollCount));

    public void BecomeElite(EliteVariantType variant)
    {
        if (IsElite || !canBeElite)
            return;
        _elite = variant switch
        {
            EliteVariantType.Dwarf => new DwarfElite(this),
            EliteVariantType.Immortal => new ImmortalElite(this),
            EliteVariantType.Commander => new CommanderElite(this),
            EliteVariantType.Warden => new WardenElite(this),
            _ => new GiantElite(this),
        };
        _elite.Begin();
    }

    /// <summary>The enemy is no elite any more, and loses the strength that it had as one.</summary>
    public void ResetVariant()
    {
        HideElite();
        AttributeSystem.RemoveAllModifiersFromSource(this);
    }

    /// <summary>Draws the enemy that many times its usual size.</summary>
    internal void ScaleFigure(float scale) =>
        ChildTransform.LocalScale =
            new Vector2(MathF.CopySign(_usualScale.X, ChildTransform.LocalScale.X), _usualScale.Y) * scale;

    /// <summary>The next rise of its health shows no number.</summary>
    internal void HideNextGain() => previousHealthValue = int.MaxValue;

    internal void SetHealthUnseen(float health)
    {
        HideNextGain();
        HealthSystem.SetCurrentHealth(health, CurrentShield);
    }

    protected override void Created()
    {
        base.Created();
        _usualScale = Vector2.Abs(ChildTransform.LocalScale);
    }

    void HideElite()
    {
        Commander?.Release(this);
        _elite?.End();
        _elite = null;
    }
}

/// <summary>The kinds of elites. One is drawn by its number, so they follow each other without a gap.</summary>
public enum EliteVariantType
{
    None = 0,
    Giant = 1,
    Dwarf = 2,
    Immortal = 3,
    Commander = 4,
    Warden = 5,
}
