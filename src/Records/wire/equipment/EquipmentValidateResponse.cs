/// <summary>Whether the server would let the hero go out like this.</summary>
public sealed class EquipmentValidateResponse
{
    public bool ok;
    public string error = "";
    public List<EquipmentEntryFb>? equipment;
}
