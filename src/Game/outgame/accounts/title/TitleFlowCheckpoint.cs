using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Where a try to find out who plays has ended.</summary>
public readonly record struct TitleFlowCheckpoint(
    TitleEntryPhase Phase,
    TermsGateDecision TermsDecision,
    AutoSignInResult AutoSignInResult,
    bool TermsAccepted
);
