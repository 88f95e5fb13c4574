/// <summary>
/// Messages about the connection that lie in front of everything, even of covers. The component that shows them adds
/// itself to the game. Without one, popups are used instead.
/// </summary>
public interface INetworkPrompts
{
    bool IsLoadingReconnectClicked { get; }

    /// <summary>False when the parts that would show it are missing.</summary>
    bool TryShowNetworkDisconnect(string reason, Action? onConfirm);
    bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Action? onConfirm);
    bool TryShowLoadingReconnect(string caller);
    void HideLoadingReconnect();
}
