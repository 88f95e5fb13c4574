using Engine;

namespace OutGame.Backend;

/// <summary>One of the week's pieces, which the player may choose after many draws.</summary>
public sealed class WeeklyChoice : IShopPart, IFreeGift
{
    bool _wasWaiting;

    public ShopTab Page => ShopTab.Summon;

    public bool IsWaiting => IsEarned;

    /// <summary>Whether the player has drawn often enough.</summary>
    public static bool IsEarned => GachaManager.Instance.ToChoice is var draws && draws.Count >= draws.Target;

    public event Action? Changed;

    /// <summary>The count comes with that of the free box.</summary>
    public Task Read() => Task.CompletedTask;

    public void Look(Clock clock)
    {
        if (_wasWaiting == IsWaiting)
            return;
        _wasWaiting = !_wasWaiting;
        Changed.Tell("shop");
    }

    /// <summary>The save of the next account has a count of its own.</summary>
    public void Forget() { }
}
