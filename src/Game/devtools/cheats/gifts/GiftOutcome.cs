/// <summary>What has come of something that a developer gives to his account.</summary>
enum GiftOutcome
{
    Given,

    /// <summary>The gift is here, and the server learns of it once there is a line.</summary>
    Waits,
    Refused,

    /// <summary>The gift may have come all the same, and is seen once the server can be reached.</summary>
    Unanswered,
}
