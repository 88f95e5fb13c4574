namespace OutGame.Boot;

/// <summary>Lays the terms before the player, if he has to see them.</summary>
public interface ITitleTermsGateHandler
{
    Task<TermsGateDecision> RequestDecisionAsync(TermsGateRequest request);
}
