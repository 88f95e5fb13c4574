/// <summary>Pieces of equipment.</summary>
public sealed class EquipmentOffer : SummonOffer
{
    protected override string Kind => "equip";

    private protected override SummonCalls.Wish WishOf(int count) => EquipmentDraws.WishOf(count);

    protected override async Task<bool> Buy(int count)
    {
        List<EquipmentItem>? pieces = await GachaManager.Instance.RequestAllGacha(count);
        Popups.Get<EquipGachaResultPopup>().ShowResults(pieces);
        return pieces is { Count: > 0 };
    }
}
