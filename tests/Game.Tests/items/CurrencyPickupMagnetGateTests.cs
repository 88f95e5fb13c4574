/*
 * Checks that money with a gate id is drawn in by itself only while the condition registered for
 * that id holds.
 */
using Xunit;

public sealed class CurrencyPickupMagnetGateTests
{
    [Fact]
    public void A_gate_keeps_event_money_on_the_ground()
    {
        using var driver = GameDriver.Start();
        Item item = new CurrencyItem
        {
            itemID = 1,
            localizedName = null,
            itemCategory = ItemCategory.Currency,
            itemIcon = null,
            currencyType = CurrencyType.Key,
            autoMagnetOnDrop = true,
            magnetGateId = "shells",
        };
        bool isOpen = false;
        // With no condition registered the gate counts as shut, although autoMagnetOnDrop is set.
        Assert.False(CurrencyPickupMagnetGate.ShouldAutoMagnet(item));
        CurrencyPickupMagnetGate.Register("shells", () => isOpen);
        Assert.False(CurrencyPickupMagnetGate.ShouldAutoMagnet(item));
        // The condition is asked again on each call, so opening the gate needs no new
        // registration.
        isOpen = true;
        Assert.True(CurrencyPickupMagnetGate.ShouldAutoMagnet(item));
    }
}
