/// <summary>
/// Something that an open camp reads anew from the server, since the player may have changed it on another device.
/// </summary>
/// <param name="Shown">
/// If this has changed there, the player is told that there is news. Left out, he finds it without a word.
/// </param>
/// <param name="OwnChanges">
/// What <see cref="OutGame.Backend.RewardSettlement"/> marks when the server grants this device a change of it: that is
/// no news from elsewhere.
/// </param>
sealed record CampReading(Func<Task> Read, Func<string?>? Shown = null, params IReadOnlyList<string> OwnChanges);
