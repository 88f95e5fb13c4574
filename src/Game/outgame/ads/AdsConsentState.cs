using Engine;

namespace OutGame.Ads;

/// <summary>Whether advertisements may be chosen by what the player does elsewhere. That takes his consent.</summary>
public static class AdsConsentState
{
    public static bool IsNonPersonalizedAdsOnly => !Game.Own<Answer>().IsYes;

    public static void SetFromAttStatus(IosAttAuthorization.Status status) =>
        Game.Own<Answer>().IsYes = status == IosAttAuthorization.Status.Authorized;

    sealed class Answer
    {
        public bool IsYes { get; set; }
    }
}

/// <summary>What a device says about following its player.</summary>
public static class IosAttAuthorization
{
    public enum Status
    {
        NotDetermined = 0,
        Restricted = 1,
        Denied = 2,
        Authorized = 3,
    }
}
