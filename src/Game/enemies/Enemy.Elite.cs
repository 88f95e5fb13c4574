using System.Numerics;
using Engine;

/// <summary>
/// Almost any enemy can appear as one of five kinds of elites. Their abilities are in the folder elites.
/// </summary>
public partial class Enemy
{
    const int EliteVariantRollCount = 5;

    EliteRule? _elite;
    Vector2 _usualScale = Vector2.One;

    public bool IsElite => _elite is not null;
    public EliteVariantType EliteVariant => _elite?.Variant ?? EliteVariantType.None;

    /// <summary>The commander elite that shields this enemy.</summary>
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

    /// <param name="rng">
    /// Where the random choice comes from. A seeded source gives the same elite when a run is continued.
    /// </param>
    public void ActivateElite(IChance? rng = null) =>
        BecomeElite(EliteVariantType.Giant + (rng ?? Game.Of<IChance>()).Next(0, EliteVariantRollCount));

    public void BecomeElite(EliteVariantType variant)
    {
        if (IsElite || !canBeElite)
            return;
        _elite = variant switch
        {
            EliteVariantType.Giant => new GiantElite(this),
            EliteVariantType.Dwarf => new DwarfElite(this),
            EliteVariantType.Immortal => new ImmortalElite(this),
            EliteVariantType.Commander => new CommanderElite(this),
            EliteVariantType.Warden => new WardenElite(this),
            _ => throw new ArgumentOutOfRangeException(nameof(variant), variant, "There are no such elites"),
        };
        _elite.Begin();
    }

    /// <summary>Turns an elite back into a normal enemy, and removes the strength that it had as one.</summary>
    public void ResetVariant()
    {
        HideElite();
        AttributeSystem.RemoveAllModifiersFromSource(this);
    }

    /// <summary>Draws the enemy at this multiple of its usual size.</summary>
    internal void ScaleFigure(float scale) =>
        ChildTransform.LocalScale =
            new Vector2(MathF.CopySign(_usualScale.X, ChildTransform.LocalScale.X), _usualScale.Y) * scale;

    /// <summary>Shows no number when its health rises the next time.</summary>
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

/// <summary>
/// The kinds of elites. A new one also needs a class in <see cref="Enemy.BecomeElite"/>, and EliteVariantRollCount must
/// be raised by one.
/// </summary>
public enum EliteVariantType
{
    None = 0,
    Giant = 1,
    Dwarf = 2,
    Immortal = 3,
    Commander = 4,
    Warden = 5,
}
