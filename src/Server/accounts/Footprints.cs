namespace Server;

/// <summary>Finds signs that an account has been used. If there are none, nobody would miss it.</summary>
static class Footprints
{
    public static List<string> Of(Account account)
    {
        Journey journey = account.Get<Journey>();
        var found = new List<string>();
        if (account.Get<AcceptedTerms>().acceptedAt > 0)
            found.Add("terms");
        if (HasPlayed(journey))
            found.Add("runs");
        return found;
    }

    public static bool HasPlayed(Journey journey) => journey.runs.Count + journey.clearCount + journey.deathCount > 0;
}
