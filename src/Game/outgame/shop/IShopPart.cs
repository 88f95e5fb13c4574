using Engine;

namespace OutGame.Backend;

/// <summary>Something that the server tells of the shop. <see cref="ShopManager"/> looks after all of them.</summary>
public interface IShopPart
{
    /// <summary>
    /// Reads what the camp shows by itself, such as the dots on its doors: when the player comes into the game, and
    /// when he may have played on another device. Without it, the part is read when a screen needs it.
    /// </summary>
    /// <param name="isForced">True when only a new answer will do.</param>
    Task ReadForCamp(bool isForced) => Task.CompletedTask;

    /// <summary>Called in each step.</summary>
    void Look(Clock clock) { }

    /// <summary>Forgets everything, since another account plays from now on, and tells the screens.</summary>
    void Forget();
}
