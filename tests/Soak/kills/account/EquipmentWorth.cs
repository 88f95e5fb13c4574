/// <summary>What a piece of equipment is made of, however often it was merged.</summary>
static class EquipmentWorth
{
    static readonly EquipmentGrowth _growth = GameDriver.SharedContent.Get<EquipmentGrowth>(
        EquipmentGrowth.ResourceName
    );
    static readonly IReadOnlyList<(int Pieces, int Stones)> _worthOfSteps = SumUp();

    /// <summary>How many plain pieces and phantasm stones went into the piece.</summary>
    public static (int Pieces, int Stones) Of(EquipmentInstance piece) => Of(piece.Data.baseRarity, piece.Data.tier);

    public static (int Pieces, int Stones) Of(ItemRarity rarity, int tier) =>
        _worthOfSteps[_growth.IndexOf(rarity, tier)];

    /// <summary>What a piece of each growth step is worth, from the plainest one on.</summary>
    static List<(int Pieces, int Stones)> SumUp()
    {
        List<(int Pieces, int Stones)> all = [(1, 0)];
        foreach (EquipmentStep step in _growth.steps.SkipLast(1))
        {
            (int Pieces, int Stones) piece = all[^1],
                material = step.takesSlot ? all[_growth.IndexOf(step.rarity, 0)] : piece;
            all.Add(
                (
                    piece.Pieces + step.materials * material.Pieces,
                    piece.Stones + step.materials * material.Stones + step.phantasmStones
                )
            );
        }
        return all;
    }
}
