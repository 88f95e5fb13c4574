using OutGame.Backend;
using Xunit;

public sealed class ExchangeSettlementTests
{
    /// <summary>The part of the account that is read again after an exchange of this item.</summary>
    [Theory]
    [InlineData((ItemIDType)5001, RewardSettlement.Domain.Stone)]
    [InlineData((ItemIDType)5006, RewardSettlement.Domain.Stone)]
    [InlineData(ItemIDType.CrystalStone, RewardSettlement.Domain.Wallet)]
    [InlineData(ItemIDType.UniversalFragment, RewardSettlement.Domain.Persistent)]
    [InlineData(ItemIDType.SkinTicket, RewardSettlement.Domain.Inventory)]
    public void Each_item_has_its_part_of_the_account(ItemIDType item, RewardSettlement.Domain part) =>
        Assert.Equal(part, RewardSettlement.DomainOf(item));
}
