using Engine;

namespace OutGame.Backend;

/// <summary>Something that the server tells of the shop. <see cref="ShopManager"/> looks after all of them.</summary>
public interface IShopPart
{
    /// <summary>
    /// Asks the server when the player comes into the game. Without it, the part is read when a screen needs it.
    /// </summary>
    Task ReadAtStart() => Task.CompletedTask;

    /// <summary>Called in each step.</summary>
    void Look(Clock clock) { }

    /// <summary>Forgets everything, since another account plays from now on, and tells the screens.</summary>
    void Forget();
}
