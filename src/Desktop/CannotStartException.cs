/// <summary>Nothing can be played, and the message says why to the player.</summary>
class CannotStartException(string message) : Exception(message);
