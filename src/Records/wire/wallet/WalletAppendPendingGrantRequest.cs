/// <summary>Something that was bought in the karma shop for the next run.</summary>
public sealed class WalletAppendPendingGrantRequest
{
    /// <summary>A name of <see cref="KarmaShopConsumableType"/>.</summary>
    public string grantType = "";
    public int quantity;
    public string grantId = "";
}
