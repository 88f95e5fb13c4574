namespace OutGame.Backend;

/// <summary>
/// Something in the shop that costs nothing. As long as it waits, there is a dot on its page's tab, and one on the
/// shop's door in the camp.
/// </summary>
public interface IFreeGift
{
    /// <summary>The page on which it lies.</summary>
    ShopTab Page { get; }
    bool IsWaiting { get; }

    /// <summary>Raised whenever <see cref="IsWaiting"/> may have changed.</summary>
    event Action? Changed;

    /// <summary>Asks the server how things stand.</summary>
    Task Read();
}
