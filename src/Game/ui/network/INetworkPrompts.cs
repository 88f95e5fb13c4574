/// <summary>
/// Prompts about the connection that lie in front of everything, covers included. Whoever has them adds itself to the
/// game; without one the popups of the hub are used.
/// </summary>
public interface INetworkPrompts
{
    bool IsLoadingReconnectClicked { get; }

    /// <summary>False when there is nothing to show it with.</summary>
    bool TryShowNetworkDisconnect(string reason, Action? onConfirm);
    bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Action? onConfirm);
    bool TryShowLoadingReconnect(string caller);
    void HideLoadingReconnect();
}
