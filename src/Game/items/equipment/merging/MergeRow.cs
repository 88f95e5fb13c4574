using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The pieces on the anvil: the base, which gets better, and its materials. The game may create all pieces again at any
/// time, so each is found by its id.
/// </summary>
public sealed class MergeRow
{
    readonly List<EquipmentInstance> _materials = [];

    public EquipmentInstance? Base { get; private set; }
    public IReadOnlyList<EquipmentInstance> Materials => _materials;

    public int Needed => Merges.GetRequiredMaterialCount(Base);
    public int Missing => Needed - _materials.Count;
    public bool IsComplete => Needed > 0 && _materials.Count == Needed;

    /// <summary>The price in phantasm stones.</summary>
    public int Price => Base is null ? 0 : EquipmentMergeManager.PriceOf(Base.Data);

    /// <summary>
    /// Whether one of the materials could become as good as the base, though any piece for that slot would do.
    /// </summary>
    public bool UsesEqual =>
        Merges.GetMaterialRequirement(Base) == EquipmentMergeManager.MergeMaterialRequirement.SameSlot
        && _materials.Exists(piece => piece.Data.isSRank || IsOfOwnLine(piece));

    /// <summary>Whether there are too few materials, while worn or protected pieces would fit.</summary>
    public bool LacksHeldBack =>
        Candidates().Count < Missing
        && Equipment
            .EquippedItems.Values.Concat(Equipment.Inventory.Where(static piece => piece.IsProtected))
            .Any(piece => !Has(piece) && Merges.Fits(Base, piece));

    static EquipmentMergeManager Merges => EquipmentMergeManager.Instance;
    static EquipmentManager Equipment => EquipmentManager.Instance;

    public bool TryPredict([NotNullWhen(true)] out EquipmentInstance? result) =>
        Merges.TryGetPreviewMergeResult(Base, out result);

    public bool Has(EquipmentInstance piece) =>
        piece.InstanceID == Base?.InstanceID || _materials.Exists(other => other.InstanceID == piece.InstanceID);

    /// <summary>Whether the piece can be placed, as the base if there is none yet, or else as a material.</summary>
    public bool CanPlace(EquipmentInstance piece) =>
        !EquipmentMergeManager.IsManualMergeSelectionBlocked(piece)
        && (
            Base is null
                ? Merges.TryGetPreviewMergeResult(piece, out _)
                : Merges.CanUseMaterial(Base, piece) && !Has(piece) && _materials.Count < Needed
        );

    /// <summary>Does nothing for a piece that can't be placed.</summary>
    public void Place(EquipmentInstance? piece)
    {
        if (piece is null || !CanPlace(piece))
            return;
        if (Base is null)
            Base = piece;
        else
            _materials.Add(piece);
    }

    /// <summary>The next material moves up.</summary>
    public void TakeBack(int material) => _materials.RemoveAt(material);

    public void Clear()
    {
        Base = null;
        _materials.Clear();
    }

    /// <summary>
    /// The pieces that can be further materials of the base. Those that the player would miss least come first: pieces
    /// below S rank, then those of other lines, and then those that were enhanced least.
    /// </summary>
    public List<EquipmentInstance> Candidates() =>
        [
            .. Equipment
                .Inventory.Where(CanPlace)
                .OrderBy(static piece => piece.Data.isSRank)
                .ThenBy(IsOfOwnLine)
                .ThenBy(static piece => piece.EnhancementLevel),
        ];

    /// <summary>Adds as many materials as the base still lacks.</summary>
    public void Fill()
    {
        foreach (EquipmentInstance piece in Candidates())
            Place(piece);
    }

    /// <summary>Finds all pieces again by their ids. A piece that is gone leaves the row.</summary>
    public void FindAgain()
    {
        Base = Equipment.FindOwnedEquipment(Base?.InstanceID);
        EquipmentInstance[] known = [.. _materials];
        _materials.Clear();
        // The first material would become the new base.
        if (Base is null)
            return;
        // Only the bag is searched, since the hero may wear one of them by now.
        foreach (EquipmentInstance material in known)
            Place(Equipment.Inventory.FirstOrDefault(piece => piece.InstanceID == material.InstanceID));
    }

    bool IsOfOwnLine(EquipmentInstance piece) =>
        Base is { } main && (LeadsTo(main.Data, piece.Data) || LeadsTo(piece.Data, main.Data));

    static bool LeadsTo(EquipmentItem from, EquipmentItem to)
    {
        for (EquipmentItem? step = from; step is not null; step = step.nextTierItem)
            if (step == to)
                return true;
        return false;
    }
}
