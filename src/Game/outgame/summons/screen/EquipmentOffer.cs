/// <summary>Pieces of equipment.</summary>
public sealed class EquipmentOffer : SummonOffer
{
    protected override string Kind => "equip";

    protected override bool IsUnheard(int count) => SummonCalls.IsUnheard(EquipmentDraws.WishFor(count));

    protected override async Task<bool> Buy(int count)
    {
        List<EquipmentItem>? pieces = await GachaManager.Instance.RequestAllGacha(count);
        // Without pieces this opens nothing, since ShowResults returns at once on null or an empty
        // list, and the purchase then counts as failed.
        Popups.Get<EquipGachaResultPopup>().ShowResults(pieces);
        return pieces is { Count: > 0 };
    }
}
