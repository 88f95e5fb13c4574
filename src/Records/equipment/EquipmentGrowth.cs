/// <summary>
/// The steps by which all equipment gets better, beginning with the plainest. Merging takes a piece to the next one.
/// </summary>
[Folder("equipment/growth")]
public sealed class EquipmentGrowth : ContentRecord, IChecked
{
    public const string ResourceName = "growth";

    const float ForRarity = 0.2f,
        ForEnhancement = 0.1f;

    public required List<EquipmentStep> steps;

    /// <summary>What a base stat is worth once the piece has been improved.</summary>
    /// <param name="steps">How many steps rarer it is than others of its kind.</param>
    public static float ValueOf(float value, int steps, int enhancementLevel)
    {
        if (steps > 0)
            value += value * (steps * ForRarity);
        return enhancementLevel > 0 ? value + enhancementLevel * ForEnhancement * value : value;
    }

    public int IndexOf(ItemRarity rarity, int tier) =>
        steps.FindIndex(step => step.rarity == rarity && step.tier == tier);

    /// <summary>Whether there is no better step, of any rarity.</summary>
    public bool IsLast(ItemRarity rarity, int tier) =>
        (rarity, tier).CompareTo((steps[^1].rarity, steps[^1].tier)) >= 0;

    /// <summary>Null after the last step.</summary>
    public EquipmentKind? Next(EquipmentKind kind) =>
        IndexOf(kind.Rarity, kind.Tier) is >= 0 and var index && index + 1 < steps.Count
            ? kind with
            {
                Rarity = steps[index + 1].rarity,
                Tier = steps[index + 1].tier,
            }
            : null;

    /// <summary>What takes a piece to the next step.</summary>
    public EquipmentMerge MergeOf(ItemRarity rarity, int tier) =>
        IndexOf(rarity, tier) is >= 0 and var index ? new(steps[index].materials, steps[index].takesSlot) : default;

    /// <summary>What it costs to reach the next step, in phantasm stones.</summary>
    public int PriceOf(EquipmentKind kind) =>
        IndexOf(kind.Rarity, kind.Tier) is >= 0 and var index ? steps[index].phantasmStones : 0;

    public void Check(ContentCheck check)
    {
        foreach (EquipmentStep step in steps)
        {
            check.That(step.factor > 0, step.factor, name: nameof(steps));
            check.That(step.tier is >= 0 and < 10, step.tier, name: nameof(steps));
            check.That(step.phantasmStones >= 0, step.phantasmStones, name: nameof(steps));
            check.That(step.materials > 0, step.materials, name: nameof(steps));
        }
    }
}

public sealed class EquipmentStep
{
    public required ItemRarity rarity;
    public int tier;

    /// <summary>How much its base stats are worth, those of the first step being 1.</summary>
    public float factor = 1;

    /// <summary>How many phantasm stones it costs to get beyond this step.</summary>
    public int phantasmStones;

    /// <summary>How many other pieces it takes to get beyond this step.</summary>
    public required int materials;

    /// <inheritdoc cref="EquipmentMerge.TakesSlot"/>
    public bool takesSlot;
}
