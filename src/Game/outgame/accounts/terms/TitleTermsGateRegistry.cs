using Engine;

namespace OutGame.Boot;

/// <summary>Leads questions about the terms to the screen that shows them.</summary>
public static class TitleTermsGateRegistry
{
    /// <summary>
    /// Tells true when a consent is on its way to the server, and false when the server didn't take it. After a
    /// success, only the decision is told.
    /// </summary>
    public static event Action<bool> TermsSubmitInProgressChanged
    {
        add => Game.Own<Listeners>().Changed += value;
        remove => Game.Own<Listeners>().Changed -= value;
    }

    public static bool HasHandler => Game.Find<ITitleTermsGateHandler>() is not null;

    /// <summary>Only the newest handler counts.</summary>
    public static void Register(ITitleTermsGateHandler handler) => Game.Current.Add(handler);

    public static void Unregister(ITitleTermsGateHandler handler) => Game.Current.Remove(handler);

    public static async Task<TermsGateDecision> RequestDecisionAsync(
        TermsGateRequest request,
        bool autoAcceptWhenNoHandler
    ) =>
        Game.Find<ITitleTermsGateHandler>() is { } handler ? await handler.RequestDecisionAsync(request)
        : autoAcceptWhenNoHandler ? TermsGateDecision.Accepted
        : TermsGateDecision.Deferred;

    public static void NotifyTermsSubmitInProgress(bool inProgress) =>
        Game.Own<Listeners>().Changed.Tell(inProgress, "terms");

    sealed class Listeners
    {
        public Action<bool>? Changed { get; set; }
    }
}
