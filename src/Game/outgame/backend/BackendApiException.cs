namespace OutGame.Backend;

/// <summary>The server has answered, and refused.</summary>
public sealed class BackendApiException(
    string endpointName,
    long httpStatus,
    string code,
    string? message,
    string? rawBody,
    string? detailCode
) : Exception(string.IsNullOrEmpty(message) ? code : message)
{
    public string EndpointName => endpointName;
    public long HttpStatus => httpStatus;
    public string Code { get; } = code;
    public string DetailCode { get; } = detailCode ?? "";

    /// <summary>The detailed code if the server gave one, otherwise the general one.</summary>
    internal string ExactCode => DetailCode.Length > 0 ? DetailCode : Code;
    public string RawBody { get; } = rawBody ?? "";

    public bool IsAuthError => HttpStatus == 401 || Code == "UNAUTHENTICATED";
    public bool IsAppCheckError => Code == "APP_CHECK_REQUIRED";
    public bool IsMethodNotAllowed => HttpStatus == 405 || Code == "METHOD_NOT_ALLOWED";

    /// <summary>The server would refuse the same request again.</summary>
    public bool IsForGood => HttpStatus == 400 || Code is "INVALID_ARGUMENT" or "NOT_FOUND" or "ALREADY_EXISTS";

    /// <summary>The server has switched off what was asked for.</summary>
    public bool IsFeatureDisabledError =>
        RawBody.Contains("FEATURE_DISABLED", StringComparison.OrdinalIgnoreCase)
        || (Code == "FAILED_PRECONDITION" && RawBody.Contains("feature flag", StringComparison.OrdinalIgnoreCase));
}
