/// <summary>
/// Finds who counts a coin. Shells are older than all other events, so they have a <see cref="ShellCoin"/> of their
/// own; whatever else the server runs has a <see cref="GenericEventCoin"/>.
/// </summary>
sealed class EventLoot : IEventLoot
{
    public EventLoot() =>
        CurrencyPickupMagnetGate.Register(CurrencyPickupMagnetGate.GateIds.ShellEventMonsterDrop, static () =>
            ShellCollectEventService.Instance.IsMonsterDropActive()
        );

    public IEventCoin? CoinOf(Item item) =>
        item.itemID == (int)ItemIDType.EventCoin ? new ShellCoin() : GenericEventCoin.Of(item);
}
