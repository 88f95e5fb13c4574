/// <summary>
/// A place where things lie, such as the purse or the bag of the account. All have the same two verbs, and
/// <see cref="ThingPlaces"/> knows which thing lies where. An amount below zero takes things away.
/// </summary>
public interface IThingPlace
{
    /// <summary>
    /// Changes the count now, also without a line, and tells the server later. False when that isn't possible; then
    /// nothing has changed.
    /// </summary>
    /// <param name="key">The server counts the change once for each key. Without one, each call counts.</param>
    bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key);

    /// <summary>
    /// Lets the server decide first. False when it refuses or can't be reached; then nothing has changed here.
    /// </summary>
    /// <inheritdoc cref="TryChangeAtOnce"/>
    Task<bool> Change(ItemIDType thing, int amount, string reason, string? key);
}
