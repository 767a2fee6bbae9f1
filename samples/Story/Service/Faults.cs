namespace Storvane.Samples.Story;

/// <summary>Knows what the local service is to do wrong next: what it was told, or what somebody has written into a file.</summary>
internal sealed class Faults(string? file)
{
    private readonly Lock _lock = new();
    private ServiceFault? _current;
    private int _left;

    public ServiceFault? Current
    {
        get => _current;
        set
        {
            lock (_lock)
                (_current, _left) = (value, value?.Times ?? 0);
        }
    }

    /// <param name="request">All that the request mentions.</param>
    public ServiceFault Take(string request)
    {
        lock (_lock)
        {
            // The file can be there a moment before its content.
            if (File.Exists(file) && File.ReadAllText(file) is { Length: > 0 } written)
            {
                File.Delete(file);
                Current = ServiceFault.Parse(written);
            }
            var suffers = _left > 0 && (_current!.Where.Length > 0 ? request.Contains(_current.Where) : request != "/token");
            if (!suffers)
                return new ServiceFault();
            _left--;
            return _current!;
        }
    }
}
