namespace Storvane.Service;

/// <summary>The service's verdict on a request. The names are part of the failure messages.</summary>
public enum ResponseStatus
{
    Success = 1,
    ServerError = 2,
    UpdateRequired = 3,
    Unauthorized = 4,
    Maintenance = 100,
    NetworkError = 126,
    InvalidResponse = 127,
}
