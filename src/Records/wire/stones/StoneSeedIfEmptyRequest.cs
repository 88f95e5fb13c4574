/// <summary>The stones of the device, for an account that has none yet.</summary>
public sealed class StoneSeedIfEmptyRequest
{
    public List<StoneEntryFb> items = [];
    public string idempotencyKey = "";
}
