using Engine;

namespace OutGame.Auth;

/// <summary>What a guest buys is lost with his device, so he is asked first.</summary>
public static class GuestPurchaseWarningController
{
    /// <summary>Without somebody who asks, nothing is bought.</summary>
    public static Task<GuestPurchaseChoice> ShowAsync() => Game.Find<IGuestPurchaseWarning>()?.Ask() ?? Task.FromResult(GuestPurchaseChoice.Cancel);
}

public enum GuestPurchaseChoice { LinkNow = 0, ContinueAsGuest = 1, Cancel = 2 }

/// <summary>Whoever has this question adds itself to the game.</summary>
public interface IGuestPurchaseWarning
{
    Task<GuestPurchaseChoice> Ask();
}
