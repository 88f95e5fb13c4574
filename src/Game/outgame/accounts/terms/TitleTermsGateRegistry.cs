using Engine;

namespace OutGame.Boot;

/// <summary>Whoever needs an answer about the terms asks here, and whichever screen has them gives it.</summary>
public static class TitleTermsGateRegistry
{
    /// <summary>
    /// True when an answer is on its way to the server, false when it could not be kept. One that was kept is the
    /// decision itself.
    /// </summary>
    public static event Action<bool> TermsSubmitInProgressChanged
    {
        add => Game.Own<Listeners>().Changed += value;
        remove => Game.Own<Listeners>().Changed -= value;
    }

    public static bool HasHandler => Game.Find<ITitleTermsGateHandler>() is not null;

    /// <summary>The newest one counts.</summary>
    public static void Register(ITitleTermsGateHandler handler) => Game.Current.Add(handler);

    public static void Unregister(ITitleTermsGateHandler handler)
    {
        if (Game.Find<ITitleTermsGateHandler>() == handler)
            Game.Current.Remove(handler);
    }

    public static async Task<TermsGateDecision> RequestDecisionAsync(
        TermsGateRequest request,
        bool autoAcceptWhenNoHandler
    ) =>
        Game.Find<ITitleTermsGateHandler>() is { } handler ? await handler.RequestDecisionAsync(request)
        : autoAcceptWhenNoHandler ? TermsGateDecision.Accepted
        : TermsGateDecision.Deferred;

    public static void NotifyTermsSubmitInProgress(bool inProgress) =>
        Game.Own<Listeners>().Changed?.Invoke(inProgress);

    sealed class Listeners
    {
        public Action<bool>? Changed { get; set; }
    }
}
