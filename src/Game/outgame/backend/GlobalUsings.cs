// Others know these types as parts of a class. Here many files need them, and shouldn't need the whole class.

global using ClaimVerdict = OutGame.Backend.ClaimPendingOverlay.ReconcileOutcome;
global using ReadTicket = OutGame.Backend.RewardSettlement.ReadTicket;
