namespace OutGame.Backend;

/// <summary>Fetches the messages that wait at the server for this device.</summary>
public sealed class FirebasePushBackendClient(FirebaseHttpClient? http = null) : BackendClient(http)
{
    public Task<PushReceiveResponse> ReceiveAsync(PushReceiveRequest request, CancellationToken ct) =>
        Post<PushReceiveResponse>("pushReceive", request, ct);
}
