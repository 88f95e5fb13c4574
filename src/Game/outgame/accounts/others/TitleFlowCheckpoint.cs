using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Where a try to find out who plays has ended.</summary>
/// <param name="TermsDecision">Always accepted: the title asks for the terms itself, once it knows who plays.</param>
/// <param name="TermsAccepted">Always false, for the same reason.</param>
public readonly record struct TitleFlowCheckpoint(
    TitleEntryPhase Phase,
    TermsGateDecision TermsDecision,
    AutoSignInResult AutoSignInResult,
    bool TermsAccepted
);
